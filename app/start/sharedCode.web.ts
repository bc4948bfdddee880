// Defines `__loadBundleAsync`.
import 'expo';

type Load = (path: string) => Promise<void>;

const page = globalThis as { __loadBundleAsync?: Load };

/**
 * Loads the code that all screens but the first one share. The built page only names it. It is fetched once the first
 * screen's own code has arrived, and runs before the code of any other screen, which would stay broken without it.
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
