import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Phrase } from '#/components/screen/Phrase';
import { radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { WeakLink } from './judge';
import type { DepthTest, LinkName } from './runDepthTest';

const words = (key: string, params?: object) => I18n.t(`depthNetSpeed.${key}`, params);

/** Shows a device of the chain with its icon. */
function DeviceNode({ icon, name, model }: { icon: string; name: string; model?: string }) {
  return (
    <View style={[styles.line, styles.node]}>
      <IconTile name={icon} size={36} round />
      <View style={styles.names}>
        <Text style={type.label}>{name}</Text>
        {model ? <Text style={styles.model}>{model}</Text> : null}
      </View>
    </View>
  );
}

/** Shows the link between two devices. The weak one is in a box. */
function LinkLine({ isWeak, children }: { isWeak?: boolean; children: ReactNode }) {
  return (
    <View style={styles.line}>
      <View style={styles.column}>
        <View style={isWeak ? styles.weakWire : styles.wire} />
      </View>
      <View style={[styles.facts, isWeak && styles.box]}>{children}</View>
    </View>
  );
}

const rateText = (rate: number) => withUnit(Math.round(rate * 100) / 100, 'Mbps');

/** Shows high rates only as ">" and the limit: a phone can't use more. */
const cappedRate = (rate: number, cap: number) => (rate > cap ? `>${rateText(cap)}` : rateText(rate));

const capNames = { devToAp: 'staToApLimit', apToNet: 'apToIntenetLimit', vuToNet: 'vuToIntenetLimit' } as const;
const weakAt: Record<WeakLink, LinkName> = { phoneToAp: 'devToAp', apToVu: 'apToNet', apToNet: 'apToNet' };

/**
 * Shows the rates of one link between the phone and the Internet, such as that from the phone to the access point. If
 * this link slows the phone down, says why and what to do.
 */
function Link({ test, name }: { test: DepthTest; name: LinkName }) {
  const { verdict, current, limits } = test;
  const { rxrate, download, upload } = test[name];
  const isWeak = !!verdict?.weakLink && weakAt[verdict.weakLink] === name;
  // The Internet line begins at the gateway: only this link can say that the line is slow.
  const lineHint = name === 'vuToNet' ? verdict?.lineHint : undefined;
  const rates = [
    download && labelled(words('downloadSpeed'), cappedRate(download, limits[capNames[name]])),
    upload && labelled(words('uploadSpeed'), rateText(upload)),
  ].filter(Boolean);
  // The test still runs (`current`), but has no figures of this link yet.
  const isWaiting = !!current && !rxrate && !rates.length;
  const rateHint = rxrate
    ? words('negociateSpeed', { rate: rxrate })
    : words(isWaiting ? 'willMeasure' : 'unknownRate');
  return (
    <LinkLine isWeak={isWeak}>
      <View style={styles.head}>
        <Text style={styles.fact}>{lineHint ?? rateHint}</Text>
        {isWeak ? (
          <View style={styles.mark}>
            <Iconfont name="exclamation-circle" size={16} color={tones.danger.text} />
            <Text style={styles.abnormal}>{words('abnormal')}</Text>
          </View>
        ) : null}
      </View>
      {rates.length ? <Text style={styles.fact}>{rates.join(' · ')}</Text> : null}
      {current === name ? <ActivityIndicator text={words('measuring')} /> : null}
      {isWeak ? (
        <>
          <Text style={type.text}>{words('anomalies', { text: verdict.anomaly })}</Text>
          <Text style={type.text}>
            <Phrase
              text="common.labelled"
              params={{ label: words('suggestion'), value: verdict.suggestion }}
              marks={{ value: type.label }}
            />
          </Text>
        </>
      ) : null}
    </LinkLine>
  );
}

/** Shows the devices from the Internet down to the phone, with the rates of the links between them. */
export function LinkChain({ test }: { test: DepthTest }) {
  const { topoType, apInfo, apName, vuInfo } = test;
  return (
    <Card style={styles.chain}>
      <DeviceNode icon="hulianwang" name={words('internet')} />
      {topoType === 'vuap' ? (
        <>
          <Link test={test} name="vuToNet" />
          <DeviceNode icon="vu" name={words('gateway')} model={vuInfo?.product_class} />
        </>
      ) : null}
      {/* Behind a gateway, this is the link between the two devices. */}
      <Link test={test} name="apToNet" />
      <DeviceNode
        icon="ap"
        name={words('accessPoint')}
        model={[apInfo?.product_class, apName].filter(Boolean).join(' · ')}
      />
      <Link test={test} name="devToAp" />
      <DeviceNode icon="shouji2" name={words('myPhone')} />
    </Card>
  );
}

const styles = StyleSheet.create({
  chain: { gap: 0 },
  line: { flexDirection: 'row', gap: space.m },
  node: { alignItems: 'center' },
  names: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.m },
  model: { ...type.text, color: Colors.text2 },
  column: { width: 36, alignItems: 'center' },
  wire: { flex: 1, width: 2, backgroundColor: Colors.line1 },
  weakWire: { flex: 1, width: 4, backgroundColor: Colors.warning5 },
  facts: { flex: 1, minHeight: 36, justifyContent: 'center', gap: 2, paddingVertical: 6 },
  box: {
    gap: space.xs,
    marginVertical: space.s,
    padding: space.m,
    borderWidth: 2,
    borderColor: Colors.warning5,
    borderRadius: radius.tile,
  },
  head: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.s },
  fact: { ...type.text, color: Colors.text2, flexShrink: 1 },
  mark: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  abnormal: { ...type.label, color: tones.danger.text },
});
