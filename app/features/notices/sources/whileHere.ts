import { currentNav, innermostRoute } from '#/core/navigation';

const here = () => innermostRoute(currentNav())?.key;

/** Does `open` with what `find` gives, unless the user has gone elsewhere meanwhile. */
export const whileHere = async <T>(find: () => Promise<T>, open: (found: T) => void) => {
  const start = here();
  const found = await find();
  if (here() === start) open(found);
};
