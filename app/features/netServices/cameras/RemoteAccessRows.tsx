import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { Row } from '#/components/screen/Row';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { clipboard } from '#/platform/clipboard';
import { openLink } from '#/platform/links';
import { cloudNow } from '#/services/cloud/transport';
import { cameraKey } from './cameras';
import { closeRemoteAccess, openRemoteAccess, readRecorderAccess } from './remoteAccess';

const CLOSING_TIME_MS = 2000;

const endOf = (until: number, { timezone }: NetworkRecord) => {
  const end = I18n.t('common.expiredAt', { time: formatTimezoneTime(until, timezone ?? null, 'text') });
  return until ? [end, clockNote('project', timezone)].filter(Boolean).join(' · ') : undefined;
};

/**
 * Lets the user open a recorder's web page to everybody who has the link, for an hour, and close it again. While it is
 * open, shows the link and its end, with buttons to copy and to open it.
 */
export function RemoteAccessRows({ network, address }: { network: NetworkRecord; address: string }) {
  const t = I18n.t;
  const key = [...cameraKey(network), 'remoteAccess', address];
  const query = useRead(key, async () => ({ access: await readRecorderAccess(network, address) }));
  const { refetch } = query;
  const access = query.data?.access;
  const until = access?.until;
  // Reads the access again once it should have ended.
  useEffect(() => {
    if (!until) return;
    const timer = setTimeout(refetch, until - cloudNow() + CLOSING_TIME_MS);
    return () => clearTimeout(timer);
  }, [until, refetch]);
  const switchAccess = useWrite(async (isOn: boolean) => {
    if (isOn) await openRemoteAccess(network, address);
    else if (access) await closeRemoteAccess(network, access, address);
  }, key);
  const url = `http://${access?.link}/`;
  const openPage = () => void openLink(url).catch(() => tell('common.notice', t('home2.cannotOpen')));
  const copyLink = () => void clipboard.setString(url).then(() => toast.success(t('diagnoise.copySuccess')));
  if (query.error && !query.data) {
    const readAgain = () => void refetch();
    return <Row title={t('ipc.remoteAccess')} note={t('ipc.remoteAccessUnread')} onPress={readAgain} arrow={false} />;
  }
  return (
    <>
      <SwitchRow
        title={t('ipc.remoteAccess')}
        note={t(switchAccess.isBusy ? 'ipc.remoteAccessBusy' : 'ipc.remoteAccessNote')}
        value={!!access}
        loading={switchAccess.isBusy || query.isPending}
        disabled={mayWrite(network) === false}
        onChange={switchAccess.run}
      />
      {access ? (
        <>
          <Row title={access.link} note={endOf(access.until, network)} />
          <View style={styles.buttons}>
            <View style={styles.button}>
              <Button onPress={copyLink}>{t('ipc.copyLink')}</Button>
            </View>
            <View style={styles.button}>
              <Button onPress={openPage}>{t('share.goToLogin')}</Button>
            </View>
          </View>
        </>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  button: { flex: 1 },
  buttons: { flexDirection: 'row', gap: space.m, paddingHorizontal: space.l, paddingBottom: space.m },
});
