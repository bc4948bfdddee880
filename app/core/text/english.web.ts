import homeCommon from './home/en/common.json';
import homeStart from './home/en/home.json';
import Common from './installer/en/_Common.json';
import common from './installer/en/common.json';
import components from './installer/en/components.json';
import home from './installer/en/home.json';
import imgPath from './installer/en/imgPath.json';
import register from './installer/en/register.json';

/**
 * The texts of the first screen, and of what can show above it. The others come over the network with the next screen.
 */
export const english = {
  installer: { Common, common, components, home, imgPath, register },
  home: { common: homeCommon, home: homeStart },
};

export const fetchEnglish = async () => ({
  installer: await import('./installer/en'),
  home: await import('./home/en'),
});
