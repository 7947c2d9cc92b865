import { createReadStream } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { extname } from 'node:path';

import { environment } from '../../environments/environment';
import { makeWorkFile } from '../../helpers/work-folder';
import { type HttpService } from '../cloud/http.service';

/** The pictures that users are offered, by the ends of their names. */
export const pictureTypes = ['jpg', 'png', 'bmp'];

export const isPicture = (file: string): boolean =>
  pictureTypes.includes(extname(file).slice(1).toLowerCase());

/** What is done with a converted file; the file is gone when it is done. */
type Use<Result> = (file: string) => Promise<Result>;

/** Has the maker's conversion service turn any picture or sound into the one form that devices take. */
export class MediaConverterService {
  private readonly ffmpegURL = environment.mediaConversionUrl;

  constructor(
    private readonly http: Pick<HttpService, 'postMedia'>,
    private readonly appConfiguration: { readonly appDataFolder: string },
  ) {}

  convertImageToBMP<Result>(image: string, use: Use<Result>): Promise<Result> {
    return this.convertMedia(image, 'tempImage.bmp', 'bmp', use);
  }

  convertAudioToWav<Result>(audio: string, use: Use<Result>): Promise<Result> {
    return this.convertMedia(audio, 'tempRingtone.wav', 'wav', use);
  }

  private async convertMedia<Result>(
    input: string,
    outputName: string,
    kind: 'bmp' | 'wav',
    use: Use<Result>,
  ): Promise<Result> {
    const answer = await this.http.postMedia(this.ffmpegURL + kind, createReadStream(input));
    const converted = Buffer.from(await answer.arrayBuffer());
    // A folder of its own: two uploads at the same time must not get each other's file.
    const { appDataFolder } = this.appConfiguration;
    const { path, remove } = await makeWorkFile(appDataFolder, 'upload', outputName, (file) =>
      writeFile(file, converted),
    );
    try {
      return await use(path);
    } finally {
      await remove();
    }
  }
}
