import { type ReactNode, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { Card } from '../screen/Card';
import { hairline, space, type } from '../theme';

type Props = {
  /** For the picture. */
  model?: string;
  title: string;
  /** Beside the title: the device's state or role. */
  badge?: ReactNode;
  /** Shown two to a line. The badge stands beside the label. */
  facts?: (readonly [label: string, value?: string, badge?: ReactNode])[];
  /** The facts stay folded until the card's head is pressed. */
  folds?: boolean;
  /** Under the title. */
  children?: ReactNode;
};

/**
 * Shows a device with its picture, name and facts. With `folds`, the facts appear only when the user presses the card.
 */
export function DeviceCard({ model, title, badge, facts = [], folds = false, children }: Props) {
  const [isOpen, setOpen] = useState(!folds);
  /** Two facts share a line, and the second has more room. */
  const widthOf = (index: number) => {
    if (index % 2) return styles.long;
    return index === facts.length - 1 ? styles.whole : styles.fact;
  };
  const head = (
    <>
      <Image source={deviceTypeImg(model)} resizeMode="contain" style={styles.picture} />
      <View style={styles.words}>
        <View style={styles.title}>
          <Text style={styles.name}>{title}</Text>
          {badge}
        </View>
        {folds ? (
          <View style={styles.fold}>
            {children}
            <View style={styles.details}>
              <Text style={styles.link}>{I18n.t('common.detail')}</Text>
              <Iconfont name={isOpen ? 'shang' : 'xia'} size={18} color={Colors.primary5} />
            </View>
          </View>
        ) : (
          children
        )}
      </View>
    </>
  );
  return (
    <Card>
      {folds ? (
        <Press role="button" aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
          {head}
        </Press>
      ) : (
        <View style={styles.head}>{head}</View>
      )}
      {isOpen && facts.length ? (
        <View style={styles.facts}>
          {facts.map(([label, value, factBadge], index) => (
            <View key={label} style={widthOf(index)}>
              <View style={styles.title}>
                <Text style={type.note}>{label}</Text>
                {factBadge}
              </View>
              <Text selectable style={type.text}>
                {value || '–'}
              </Text>
            </View>
          ))}
        </View>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  picture: { width: 60, height: 60 },
  words: { flex: 1, gap: 2 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
  name: { ...type.title, maxWidth: '100%' },
  fold: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.m },
  details: { flexDirection: 'row', alignItems: 'center' },
  link: { ...type.text, color: Colors.primary5 },
  facts: { ...hairline, flexDirection: 'row', flexWrap: 'wrap', paddingTop: space.m, rowGap: space.m },
  fact: { width: '46%', paddingRight: space.xs },
  // Has room for a MAC or a serial number.
  long: { width: '54%' },
  whole: { width: '100%' },
});
