/*
 * Works out once, in the constructor, which features are on, from the build and the program's
 * arguments. `isFeatureEnabled` then just looks a name up in that set, exactly as written.
 */
import { isProductionBuild } from '../../environments/environment';
import { featureSwitch, featureToggles } from '../../helpers/feature-toggles';
import { type LoggingService } from '../logging/logging.service';

/** Answers whether a feature is on, which never changes during a run. */
export class FeatureToggleService {
  private readonly enabled: ReadonlySet<string>;

  constructor(
    logging: Pick<LoggingService, 'info'>,
    args: readonly string[] = process.argv,
    build: 'production' | 'development' = isProductionBuild ? 'production' : 'development',
  ) {
    const names = Object.keys(featureToggles);
    const switchedOn = names.filter((name) => args.includes(featureSwitch(name)));
    for (const name of switchedOn) logging.info('feature-toggle', `enabling feature: ${name}`);
    // A switch can add a feature to those of the build but can't turn one off; a name from both
    // sources counts once.
    this.enabled = new Set([...names.filter((name) => featureToggles[name][build]), ...switchedOn]);
  }

  async isFeatureEnabled(name: string): Promise<boolean> {
    return this.enabled.has(name);
  }
}
