import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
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

/** Galleries for those who build the application. */
const workshop = () =>
  __DEV__ ? [entry('kitDemo', 'puzzle', { name: 'KitDemo' }), entry('h5Demo', 'web', { name: 'H5Demo' })] : [];

/** What the installer does with the application, then what it offers around that. `displayBeta`: he tries test versions. */
export const menuOf = (displayBeta: boolean): UserCenterMenuEntry[][] => {
  const listMenu1 = [
    entry('thirdAccountBind', 'shield-lock'),
    entry('serviceProvider', 'headset'),
    entry('remoteCreateNet', 'remote-desktop'),
    entry('remotePush', 'video'),
    entry('downExperience', 'rocket-launch'),
    entry('repairDevice', 'wrench'),
  ];
  const rest = [
    entry('commonProblem', 'help-circle'),
    entry('feedback', 'message-text'),
    entry('log', 'upload'),
    entry('share', 'share-variant'),
    entry('updateIsGood', 'update'),
    ...(displayBeta ? [entry('updateBetaIsBest', 'beta')] : []),
    entry('aboutus', 'information'),
    entry('set', 'cog'),
    ...workshop(),
  ];
  return [listMenu1, rest];
};

export const menuOfIntl = (hasCompanyRole: boolean): UserCenterMenuEntry[][] => {
  const joinTeam = entry('joinTeam', 'mystaff', {
    name: I18n.t('Partner.companyManage'),
    icon_color: Colors.primary5,
    url: '',
  });
  const listMenu1 = [entry('bom', 'clipboard-list'), entry('attendance', 'calendar')];
  const listMenu2 = [
    entry('PoECalculator', 'flash'),
    entry('vu', 'router-wireless'),
    entry('officialWeb', 'earth', { url: getS2b2cUrl() }),
  ];
  const rest = [
    entry('feedback', 'message-text'),
    entry('log', 'upload'),
    entry('update', 'update'),
    entry('about', 'information'),
    entry('set', 'cog'),
    ...workshop(),
  ];
  return [hasCompanyRole ? listMenu1 : [joinTeam, ...listMenu1], listMenu2, rest];
};
