/*
 * Takes an account, checks it, asks for confirmation and then hands the network over. After the
 * hand-over the shared networks are synced again, and the result goes to the page with the QR
 * code. The entry is a phone number or, in the international version, an account, which changes
 * the labels, the keyboard and the check. What a failed try has already done is kept while the
 * page is mounted, so pressing again goes on from there.
 */
import { useRef, useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Dialog } from '#/components/overlay/Dialog';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { isOpen, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isPhoneNumber, phoneDigits } from '#/features/account';
import { isShownAtHome } from '#/model/devices/leader';
import { syncShareNetworks } from '#/model/sync/syncNetworks';
import { type HandOver, handOver } from './handOver';
import { partnersKey } from './managers';

/**
 * Hands the network over to the customer who owns it: the user enters the phone number or account of the customer, and
 * confirms.
 */
export default function NetSend({ route }: ScreenProps<'NetSend'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('NetSend.title'), subtitle: network.networkName });
  const isAtHome = isShownAtHome(network);
  const [account, setAccount] = useState('');
  /** The account at the last press. Errors are shown until it changes. */
  const [triedAccount, setTriedAccount] = useState<string>();
  // `isIntl` is read once per render and used for the check, the labels and the filter on the
  // input alike, so these can't disagree.
  const isIntl = Constant.isIntlVersion();
  /** What earlier tries have done: the next one continues there. */
  const progress = useRef<HandOver>({}).current;

  const [fault, setFault] = useState<string>();
  // The steps run in order, and the sync waits for the hand-over. If the sync throws, the whole
  // write counts as failed although the network has moved; `progress` is what the next try then
  // starts from.
  const { run, isBusy } = useWrite(
    async () => {
      const { qrCodeUrl } = await handOver(network, account, progress);
      trackEvent(eventRecords.sendNetWithRoot, { keepsRight: true }, { network });
      // The network stays shared with the user. Its record keeps the devices' password.
      await syncShareNetworks();
      // It can't be undone, so the user is told even if he has left the page.
      if (!isOpen(route.key)) tell('common.notice', t('NetSend.sendTo', { phone: account }));
      // Becomes `sendParams` in the callback below. The input is locked while the write runs, so
      // `account` is still the one the user confirmed.
      return { phone: account, qrCodeUrl, isAtHome };
    },
    partnersKey(network),
    (sendParams) => navigate('NetSendByQrCode', { sendParams }),
    { name: `send ${network.lnid}`, setFault },
  );
  // Returns the error text, or `undefined` for a usable entry. An empty entry is refused in both
  // versions; the format is checked for phone numbers only, so any other text passes in the
  // international one.
  const faultOfEntry = () => {
    if (!account) return t(isIntl ? 'NetSend.whichAccount' : 'NetSend.whichPhone');
    return isIntl || isPhoneNumber(account) ? undefined : t('NetSend.errorPhone');
  };
  // Serves both the button and the keyboard's submit key, so neither way skips the check or the
  // question.
  const confirmHandOver = () => {
    // Set before the check, because the field shows an error just for the account that was tried.
    // The check itself reads `account`, so it needn't wait for this update.
    setTriedAccount(account);
    if (faultOfEntry()) return;
    Dialog.confirm({
      title: t('NetSend.question'),
      content: t('NetSend.effect', { network: network.networkName, account }),
      confirmText: t('NetInfoDetail.handOver'),
      // The arrow function keeps whatever the dialog passes to its handler away from `run`.
      onConfirmPress: () => run(),
    });
  };

  // Before the first press `triedAccount` is undefined and differs from the empty entry, so a
  // fresh page shows no error. Typing another character hides the error, and restoring the tried
  // text brings it back. An error in the entry takes precedence over `fault` from the last write.
  return (
    <Screen
      foot={
        <Button type="primary" loading={isBusy} onPress={confirmHandOver}>
          {t('NetInfoDetail.handOver')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t(isIntl ? 'NetSend.account' : 'NetSend.phone')}
          help={t(isIntl ? 'NetSend.accountHelp' : 'NetSend.phoneHelp')}
          error={triedAccount === account ? (faultOfEntry() ?? fault) : undefined}
        >
          <Input
            value={account}
            onChangeText={(text) => setAccount(isIntl ? text.trim() : phoneDigits(text))}
            keyboardType={isIntl ? 'email-address' : 'phone-pad'}
            onSubmitEditing={confirmHandOver}
            editable={!isBusy}
            clear
          />
        </Field>
      </Card>
      <Card title={t('NetSend.whatHappens')}>
        <Text style={type.text}>{t('NetSend.moves')}</Text>
        {isAtHome ? null : <Text style={type.text}>{t('NetSend.notAtHome')}</Text>}
        <Text style={type.text}>{t('NetSend.stays')}</Text>
        <Text style={type.text}>{t('NetSend.tellPassword')}</Text>
      </Card>
    </Screen>
  );
}
