import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { SignalBars } from '#/components/screen/SignalBars';
import { lineOf, radius, shadow, size, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { I18n } from '#/core/text/I18n';
import { ClientPicture, connectionOf, isWireless, signalOf } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { clientTipOf } from './clientTipOf';

type Props = { client: AclStaInfo; onPress: (client: AclStaInfo) => void; onGuard: (client: AclStaInfo) => void };

/**
 * A client of the home: its connection and signal, and what it may do now or since when it has been online. `onGuard`
 * is called by the button for the limits for children.
 */
export const HomeClientRow = memo(({ client, onPress, onGuard }: Props) => {
  const shownClient = transformStaInfo(client, true);
  const tip = clientTipOf(client);
  const isOnline = client.onlineStatus !== 'OFF';
  const signal = isOnline && isWireless(shownClient) ? signalOf(shownClient.rssi) : undefined;
  const name = shownClient.aliasNameShow;
  return (
    <View style={styles.row}>
      <Press onPress={() => onPress(client)} style={styles.client} pressedStyle={styles.pressed}>
        <View aria-hidden style={styles.frame}>
          <View style={styles.picture}>
            <ClientPicture client={client} fromNimbo size={26} />
          </View>
        </View>
        <View style={styles.words}>
          <Text numberOfLines={1} style={type.name}>
            {name}
          </Text>
          <View style={styles.line}>
            {isOnline ? (
              <View style={styles.tag}>
                <Text numberOfLines={1} style={styles.tagText}>
                  {connectionOf(shownClient)}
                </Text>
              </View>
            ) : null}
            <Text numberOfLines={1} style={[styles.tip, { color: tones[tip.tone].text }]}>
              {tip.text}
            </Text>
          </View>
        </View>
      </Press>
      <View style={styles.side}>
        {signal ? (
          <View role="img" aria-label={signal.text}>
            <SignalBars level={signal.level} size={15} />
          </View>
        ) : null}
        <Press
          onPress={() => onGuard(client)}
          reach={(size.touch - GUARD.height) / 2}
          aria-label={`${I18n.t(client.isConfigAcl ? 'home.guarded' : 'home.guard')}, ${name}`}
          style={[styles.guard, client.isConfigAcl && styles.guarded]}
        >
          <Text numberOfLines={1} style={styles.guardText}>
            {I18n.t(client.isConfigAcl ? 'home.guarded' : 'home.guard')}
          </Text>
        </Press>
      </View>
    </View>
  );
});

const GUARD = { minWidth: 67, height: lineOf(23) };

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  client: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    padding: space.m,
    borderRadius: radius.card,
  },
  pressed: { backgroundColor: Colors.primary01 },
  frame: {
    width: 56,
    height: 56,
    borderRadius: 28,
    borderWidth: 1,
    borderColor: Colors.line2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: {
    width: 45,
    height: 45,
    borderRadius: 23,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.bg1,
  },
  words: { flex: 1, minWidth: 0, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  tag: {
    minWidth: 40,
    height: 16,
    paddingHorizontal: 4,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: Colors.primary5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  tagText: { fontWeight: '400', fontSize: 10, lineHeight: lineOf(12), color: Colors.primary5 },
  tip: { fontWeight: '400', fontSize: 12, lineHeight: lineOf(16), flexShrink: 1 },
  side: { alignItems: 'flex-end', gap: space.s, paddingRight: space.m },
  guard: {
    ...GUARD,
    paddingHorizontal: 5,
    borderWidth: 1,
    borderRadius: radius.full,
    borderColor: Colors.primary5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  guarded: { backgroundColor: Colors.primary1 },
  guardText: { fontWeight: '400', fontSize: 12, lineHeight: lineOf(16), color: Colors.primary5 },
});
