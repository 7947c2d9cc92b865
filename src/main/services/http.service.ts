import { ReplaySubject } from 'rxjs';
import { unreachable } from '../helpers/unreachable';

export class HttpService {
  /** Nothing before the first request has ended. */
  readonly onlineStatus = new ReplaySubject<boolean>(1);

  postMedia = unreachable;
}
