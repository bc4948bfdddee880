import { I18n } from '#/core/text/I18n';
import { READ_AND_WRITE, READ_ONLY } from '#/model/share/shareNetToOthers';

/** The label under which the cloud keeps the receiver; the home editions know the installer's by it. */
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

/** What the user reads for such a label; others stand as they are. */
export const receiverName = (alias = ''): string => receivers().find(({ value }) => value === alias)?.title ?? alias;
