/*
 * Takes a VPN user's name and password, or just a new password for a user who exists, and hands
 * them to callbacks that the parent supplies. Saving and deleting are separate writes, each with
 * its own error text, but they share one busy flag that locks the inputs and the buttons. The
 * checks run again on each render from the typed text, and the confirm button works only while
 * they pass and the password differs from the one that the router is taken to have.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { space } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { isValidVpnSecretKey } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { VpnAccount } from '#/model/vpn/remoteAccess';

/**
 * The limit is inclusive: 24 characters are within it, 25 are not. It is compared in the render
 * and not set as the input's `maxLength`, which would shorten a pasted password without a word.
 */
const MAX_PASSWORD_LENGTH = 24;

type Props = {
  /** The user whose password changes; undefined for a new user. */
  user?: VpnAccount;
  onSave: (name: string, password: string) => Promise<unknown>;
  onDelete?: (name: string) => Promise<unknown>;
  onClose: () => void;
};

/**
 * Returns what is wrong with a name or password. Both get into the router's command line, like the key: the same rule
 * applies.
 */
const errorOf = (text: string) => (text && !isValidVpnSecretKey(text) ? I18n.t('vpnConfig.needsWord') : undefined);

/**
 * A sheet for a VPN user's name and password. Without `user`, it adds one; with it, it changes his password or deletes
 * him. It closes once that has worked, and otherwise shows the error.
 */
export function VpnAccountSheet({ user, onSave, onDelete, onClose }: Props) {
  const t = I18n.t;
  const [saveFault, setSaveFault] = useState<string>();
  const save = useWrite(onSave, [], onClose, { setFault: setSaveFault });
  const [removalFault, setRemovalFault] = useState<string>();
  const removal = useWrite(async (name: string) => onDelete?.(name), [], onClose, { setFault: setRemovalFault });
  const isBusy = save.isBusy || removal.isBusy;
  // If both writes have failed, only the save's error is shown.
  const fault = saveFault || removalFault;
  const [account, setAccount] = useState(user?.account ?? '');
  const [password, setPassword] = useState(user?.password ?? '');
  // An existing user's name can't be edited here, so it isn't checked: an error on it would block
  // saving with no way to correct it.
  const wrongName = user ? undefined : errorOf(account);
  const isTooLong = password.length > MAX_PASSWORD_LENGTH;
  // The length comes first, so a password that is too long and also breaks the key rule shows the
  // length message. An empty one gives no error, as `errorOf` skips empty text; `isReady` keeps it
  // from being saved.
  const wrongPassword = isTooLong ? t('vpnConfig.accPwdPlaceholder') : errorOf(password);
  // After a save without an answer, the router may have the password that was sent then.
  const { base: passwordAtRouter, noteTry } = useFormBaseline(password, user?.password);
  const isChanged = password !== passwordAtRouter;
  const isReady = account && password && isChanged && !wrongName && !wrongPassword;
  // Only opens the question. Nothing is removed until the danger button in it is pressed.
  const askToDelete = () =>
    ask({
      title: t('common.notice'),
      message: t('vpnConfig.deleteUserConfirm', { account }),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('common.delete'), style: 'danger', onPress: () => removal.run(account) },
      ],
    });
  const title = t(user ? 'vpnConfig.editAccount' : 'vpnConfig.addAccount');
  return (
    <ModalSheet
      isOpen
      position="bottom"
      label={title}
      backdropPressToClose={false}
      swipeToClose={false}
      onDismiss={onClose}
    >
      <SheetHead title={title} onClose={onClose} />
      <ScrollView contentContainerStyle={styles.form} keyboardShouldPersistTaps="handled">
        <Field label={t('vpnConfig.userName')} required error={wrongName}>
          <Input
            value={account}
            onChangeText={setAccount}
            placeholder={t('vpnConfig.accPlaceholder')}
            editable={!user && !isBusy}
            autoComplete="off"
          />
        </Field>
        <Field
          label={t('vpnConfig.password')}
          required
          help={sentences(t('vpnConfig.accPwdPlaceholder'), t('vpnConfig.needsWord'))}
          error={wrongPassword}
        >
          <Input value={password} onChangeText={setPassword} editable={!isBusy} secureTextEntry />
        </Field>
        {fault && !isBusy ? <Notice tone="danger" text={fault} /> : null}
        <Button
          type="primary"
          disabled={!isReady || isBusy}
          loading={save.isBusy}
          onPress={() => {
            // This has to come before the write starts: the password in the form now is the one
            // being sent, and the baseline must know of it even if no answer arrives.
            noteTry();
            save.run(account, password);
          }}
        >
          {t('common.confirm')}
        </Button>
        {user ? (
          <Button
            type="text"
            loading={removal.isBusy}
            disabled={isBusy}
            textStyle={styles.danger}
            onPress={askToDelete}
          >
            {t('vpnConfig.deleteUser')}
          </Button>
        ) : null}
      </ScrollView>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.l, padding: space.l, paddingTop: 0 },
  danger: { color: Colors.danger5 },
});
