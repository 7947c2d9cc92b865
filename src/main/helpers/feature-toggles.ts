interface FeatureToggle {
  readonly production: boolean;
  readonly development: boolean;
}

/** Whether a feature is on, by the kind of build. */
export const featureToggles: Readonly<Record<string, FeatureToggle>> = {
  CollectPeopleCount: { production: true, development: true },
  FeedbackAction: { production: false, development: false },
  TokenInHttpHeaders: { production: false, development: true },
};

/** The argument that turns a feature on for one run. */
export const featureSwitch = (name: string): string => `--${name.toLowerCase()}`;
