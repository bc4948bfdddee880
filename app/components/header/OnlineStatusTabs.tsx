import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';
import { lineOf } from '../theme';

type Props = {
  tabs?: string[];
  activeTab?: number;
  tabPress?: (index: number) => void;
  /** "i18n": the labels are keys of texts. */
  text?: string;
};

const byStatus = ['DeviceList.allTab', 'DeviceList.onTab', 'DeviceList.offTab'];

/**
 * A strip of tabs, by default for all, online and offline devices. `tabs` are keys of texts to be translated. With
 * another `text` than "i18n", they are shown as they are.
 */
export const OnlineStatusTabs = ({ tabs = byStatus, activeTab, tabPress, text = 'i18n' }: Props) => (
  <ScrollView
    horizontal
    role="tablist"
    showsHorizontalScrollIndicator={false}
    style={styles.strip}
    contentContainerStyle={styles.row}
  >
    {tabs.map((tab, index) => {
      const isChosen = index === activeTab;
      return (
        <Press key={tab} role="tab" aria-selected={isChosen} onPress={() => tabPress?.(index)} style={styles.tab}>
          <Text numberOfLines={1} style={[styles.label, isChosen && styles.chosen]}>
            {text === 'i18n' ? I18n.t(tab) : tab}
          </Text>
          {isChosen ? <View style={styles.line} /> : null}
        </Press>
      );
    })}
  </ScrollView>
);

const styles = StyleSheet.create({
  strip: { flexGrow: 0, backgroundColor: Colors.bg3 },
  row: { flexGrow: 1 },
  tab: { flexGrow: 1, height: 45, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 10 },
  label: { fontWeight: '400', fontSize: 14, lineHeight: lineOf(20), color: Colors.text2 },
  chosen: { color: Colors.text1, fontWeight: '600' },
  line: {
    position: 'absolute',
    bottom: 0,
    width: 28,
    height: 3.3,
    borderRadius: 2,
    backgroundColor: 'rgb(83,135,255)',
  },
});
