// It brings the loader.
import 'expo';

type Load = (path: string) => Promise<void>;

const page = globalThis as { __loadBundleAsync?: Load };

/**
 * The first screen does without the code that the others share, so the built page only names it. It is fetched once the
 * first screen's own code no longer needs the line, and runs before the first screen that comes over the network: code that
 * runs without what it needs stays broken.
 */
export const bringSharedCode = () => {
  const link = document.querySelector<HTMLLinkElement>('#shared-code');
  const path = link?.getAttribute('href');
  const load = page.__loadBundleAsync;
  if (!link || !path || !load) return;
  addEventListener('load', () => {
    link.rel = 'prefetch';
  });
  page.__loadBundleAsync = async (screen) => {
    await load(path);
    await load(screen);
  };
};
