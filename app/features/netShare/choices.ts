import { I18n } from '#/core/text/I18n';
import { READ_AND_WRITE, READ_ONLY } from '#/model/share/shareNetToOthers';

/** The cloud's labels for the receivers. The home editions recognise installers by theirs. */
const COLLEAGUE = '网络师傅';
const OWNER = '业主';

export const receivers = () => [
  { value: COLLEAGUE, title: I18n.t('netShare.colleague'), note: I18n.t('netShare.colleagueNote') },
  { value: OWNER, title: I18n.t('netShare.owner'), note: I18n.t('netShare.ownerNote') },
];

export const modes = () => [
  { value: READ_AND_WRITE, title: I18n.t('netShare.manage'), note: I18n.t('netShare.manageNote') },
  { value: READ_ONLY, title: I18n.t('netShare.look'), note: I18n.t('netShare.lookNote') },
];

/** Returns the name for a receiver's label, or the label itself if it is unknown. */
export const receiverName = (alias = ''): string => receivers().find(({ value }) => value === alias)?.title ?? alias;
