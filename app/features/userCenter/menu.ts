import { Colors } from '#/core/constants/Colors';
import { settings } from '#/core/settings';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { liveView } from '#/platform/liveView';
import { getS2b2cUrl } from '#/services/cloud/hosts';

/** One row of the menu; `key` says what pressing it does. */
export type UserCenterMenuEntry = {
  key: string;
  name: string;
  icon_name: string;
  icon_color: string;
  url?: string;
};

const entry = (key: string, icon_name: string, more?: Partial<UserCenterMenuEntry>): UserCenterMenuEntry => ({
  key,
  name: I18n.t(`userCenterIntl.${key}`),
  icon_name,
  icon_color: Colors.text2,
  ...more,
});

const isDeveloper = () => __DEV__ || store.getState().app.nimboAuth?.account === settings.developerAccount;

/** Galleries for developers. */
const developerEntries = () =>
  isDeveloper() ? [entry('kitDemo', 'puzzle', { name: 'KitDemo' }), entry('h5Demo', 'web', { name: 'H5Demo' })] : [];

/** Returns two menus: the installer's tools, then help and settings. `displayBeta`: the user tries test versions. */
export const menuOf = (displayBeta: boolean): UserCenterMenuEntry[][] => {
  const toolEntries = [
    entry('thirdAccountBind', 'shield-lock'),
    entry('serviceProvider', 'headset'),
    entry('remoteCreateNet', 'remote-desktop'),
    ...(liveView.isBuiltIn() ? [entry('remotePush', 'video')] : []),
    entry('downExperience', 'rocket-launch'),
    entry('repairDevice', 'wrench'),
  ];
  const helpEntries = [
    entry('commonProblem', 'help-circle'),
    entry('feedback', 'forum'),
    entry('log', 'upload'),
    entry('share', 'share-variant'),
    entry('updateIsGood', 'update'),
    ...(displayBeta ? [entry('updateBetaIsBest', 'beta')] : []),
    entry('aboutus', 'information'),
    ...developerEntries(),
    entry('set', 'cog'),
  ];
  return [toolEntries, helpEntries];
};

/** Returns the menus of the international edition. A user without a role in a company can also join one. */
export const menuOfIntl = (hasCompanyRole: boolean): UserCenterMenuEntry[][] => {
  const joinTeam = entry('joinTeam', 'mystaff', {
    name: I18n.t('Partner.companyManage'),
    icon_color: Colors.primary5,
    url: '',
  });
  const toolEntries = [
    entry('bom', 'file-document'),
    entry('PoECalculator', 'flash'),
    entry('vu', 'router-wireless'),
    entry('attendance', 'calendar'),
    entry('partners', 'check-decagram', { name: I18n.t('Partner.title') }),
  ];
  const helpEntries = [
    entry('officialWeb', 'earth', { url: getS2b2cUrl() }),
    entry('feedback', 'forum'),
    entry('log', 'upload'),
  ];
  const appEntries = [
    entry('update', 'update'),
    entry('about', 'information'),
    ...developerEntries(),
    entry('set', 'cog'),
  ];
  return [hasCompanyRole ? toolEntries : [joinTeam, ...toolEntries], helpEntries, appEntries];
};
