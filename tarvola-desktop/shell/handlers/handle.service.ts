import { tarvolaApi } from '#common/channel/schema';
import { AppService } from '../app/app.service';
import { HandleHelp } from './handle.help';

/** Says which class serves which channel. */
export class HandleService {
  /** Runs once per process. */
  static set(): void {
    HandleHelp.directFirst('app', tarvolaApi.Invoke.app(), [AppService]);
  }
}
