import { Loading } from '#/components/overlay/Loading';
import { tell } from '#/components/overlay/tell';
import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { nimboPost } from '#/services/cloud/transport';
import { messageOf, type Reply, refusalOf } from './refusals';
import { endLogin, openLogin } from './session';

const TIP_MS = 5000;

/** Sends the activation link again. Tells the result itself, and never throws. */
export const sendActivateLink = async (account: string, area?: string): Promise<void> => {
  store.dispatch(appActions.setFetching(true));
  Loading.show({ text: I18n.t('common.pleaseWait2') });
  try {
    const reply = await nimboPost<Reply>(Urls.nimboPath.resendLink, { account, area }, {}, 10000);
    toast.showCenterTips(reply.code === 0 ? I18n.t('RegisterIntl.sendLinkSuccess') : refusalOf(reply), TIP_MS);
  } catch (error) {
    tell('Common.Notice', messageOf(error));
  } finally {
    Loading.hide();
    store.dispatch(appActions.setFetching(false));
  }
};

const resendButton = (account: string, area?: string) => ({
  text: I18n.t('RegisterIntl.resendActivateLink'),
  onPress: () => void sendActivateLink(account, area),
});

/** Tells that an account isn't activated yet, and offers to send the link again. */
export const tellUnactivated = (
  account: string,
  area?: string,
  textKey = 'RegisterIntl.unActivatedEmail',
  leaveKey = 'Common.Confirm',
): void =>
  tell('Common.Notice', I18n.t(textKey), [{ text: I18n.t(leaveKey), style: 'cancel' }, resendButton(account, area)]);

/** Ends the login of an account that wasn't activated in time. Its networks stay on the phone. */
export const endUnactivated = (key: string | undefined, area?: string): void => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth || nimboAuth.key !== key) return;
  endLogin();
  // Pop-ups and questions above the screens belong to the ended login.
  for (const { id, entry } of overlays.list()) if (entry.kind === 'element') overlays.close(id);
  overlays.closeMessages();
  openLogin();
  tellUnactivated(nimboAuth.account ?? '', area);
};
