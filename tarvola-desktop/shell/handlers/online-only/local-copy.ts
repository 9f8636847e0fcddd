import { HandleHelp } from '../handle.help';
import { ActionHelp } from '../offline-first/action.help';

// A local copy changes only after the cloud has accepted the write.

/** The handler that repeats the page's request on the local copy. */
export function repeatLocally<Args extends unknown[], Result>(
  cloud: (...args: Args) => Promise<unknown>,
  local: (...args: NoInfer<Args>) => Promise<Result>,
) {
  return ActionHelp.outsideRuns(async (...args: Args) => {
    await HandleHelp.onlineOnly(() => cloud(...args));
    return local(...args);
  });
}

/** The handler that stores the cloud's answer. */
export function storeAnswer<Args extends unknown[], Answer>(
  cloud: (...args: Args) => Promise<Answer>,
  store: (answer: Answer) => Promise<Answer>,
) {
  return ActionHelp.outsideRuns(async (...args: Args) => store(await HandleHelp.onlineOnly(() => cloud(...args))));
}
