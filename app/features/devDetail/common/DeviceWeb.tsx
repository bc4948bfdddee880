import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { fill } from '#/components/theme';
import { NoAccessView } from '#/components/web/NoAccessView';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { getTimeStamp } from '#/core/helpers/time';
import type { ScreenProps } from '#/core/navigation';
import { WebView } from '#/platform/webView';
import { dropTunnel } from '#/services/cloud/tunnels';

const inScript = (value: unknown) => JSON.stringify(value).replaceAll('<', '\\u003C');

/** Returns a page that signs in with a form, so that the password isn't part of an address. */
const signInPage = (action: string, fields: object) => `<script>
const form = Object.assign(document.createElement('form'), { method: 'post', action: ${inScript(action)} });
for (const [name, value] of Object.entries(${inScript(fields)})) {
  form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }));
}
document.documentElement.append(form);
form.submit();
</script>`;

/**
 * Shows the web pages that a device has itself, through a tunnel (`tunnelId`) that is closed with the screen. With its
 * password (`webPwd`), the user is signed in at once. If the pages can't be loaded, he can try again.
 */
export default function DeviceWeb({ route }: ScreenProps<'DeviceWeb'>) {
  const { network, item, url, tunnelId, webPwd } = route.params;
  useHeader({ title: getDeviceName(item), subtitle: network.networkName });
  const [state, setState] = useState<'loading' | 'failed' | 'loaded'>('loading');
  const source = useMemo(
    () => (webPwd ? { html: signInPage(url, { webPwd, time: getTimeStamp() }) } : { uri: url }),
    [url, webPwd],
  );
  useEffect(() => () => dropTunnel(tunnelId, network), [network, tunnelId]);
  return (
    <View style={styles.page}>
      {state === 'failed' ? (
        <NoAccessView refresh={() => setState('loading')} />
      ) : (
        <WebView
          source={source}
          onLoadEnd={() => setState((current) => (current === 'failed' ? current : 'loaded'))}
          onError={() => setState('failed')}
        />
      )}
      {state === 'loading' ? (
        <View style={styles.wait}>
          <ActivityIndicator size="large" />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  wait: { ...fill, alignItems: 'center', justifyContent: 'center' },
});
