// A shell with the real platform, windows and dispatch, but a bare page, no login and no cloud. A test or a benchmark
// calls its operations from outside.
import { join } from 'node:path';
import { LibService } from '#desktop/database/lib.service';
import { Platform } from '#desktop/platform/platform';
import { ProviderService } from '#desktop/shell/app/provider.service';
import { WindowService } from '#desktop/shell/windows/window.service';
import { productionConfig } from '#desktop/support/config/production-config';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { Peer } from '#desktop/platform/channel/peer';
import { operations } from './operations';

const { app } = Platform;
const config = FileUtil.setPathConfig(productionConfig(), app.userDataFolder, false);
config.win.tarvola.path = join(import.meta.dirname, '../../e2e/shell/trial/index.html');
Lib.provider = new ProviderService();
app.events.on('failure', (failure) => console.error('failure:', failure));
app.events.on('window-all-closed', () => app.quit());

await app.run();
await LibService.set(config);
await WindowService.set(config.win);

const caller = new Peer(console.error);
const transmit = (bytes: Uint8Array) => void process.send?.(bytes);
for (const [name, operation] of Object.entries(operations)) caller.handle(name, operation);
process.on('message', (bytes: Uint8Array) => caller.receive(bytes, transmit));
await WindowService.login();
