/*
 * Draws both layouts with the real `Poster` and the user's current content, so that each option is
 * a true preview. It holds no state: `value` marks the chosen option, and a tap reports the other
 * layout's key through `onChange`. Each poster is laid out at a fixed width and then shrunk by
 * `Scaled` if the page is too narrow for two.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { usePageWidth } from '#/components/pageWidth';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Poster, type PosterContent } from './Poster';
import { heightOf, type Template } from './posterSizes';
import { Scaled } from './Scaled';

const templates: { key: Template; name: string }[] = [
  { key: 'simple', name: 'simpleTmp' },
  { key: 'cartoon', name: 'cartoomTmp' },
];

/**
 * The height follows from it: 742 * 150 / 557 is about 200.
 */
const WIDTH = 150;
const GAP = 15;

type Props = PosterContent & { value: Template; onChange: (template: Template) => void };

/** Lets the user choose between the two layouts of a poster. Both are drawn small, with his own slogan and logo. */
export function TemplateChoice({ value, onChange, ...content }: Props) {
  // With 300 points available each poster gets (300 - 15) / 2 = 142.5, a scale of 0.95. With 330
  // it would get 157.5, but `Scaled` doesn't enlarge, so it stays at 150.
  const availableWidth = usePageWidth() - 4 * space.l;
  return (
    <View role="radiogroup" aria-label={I18n.t('scanConnectWifi.selectQrCodeTmp')} style={styles.row}>
      {templates.map(({ key, name }) => {
        const isChosen = key === value;
        // `selectTmp` must follow the spread content, or a template in that content would replace
        // the option's own. The picture takes no touches itself, so a tap on it reaches `Press`.
        return (
          <Press
            key={key}
            role="radio"
            aria-checked={isChosen}
            aria-label={I18n.t(`scanConnectWifi.${name}`)}
            onPress={() => onChange(key)}
            style={styles.template}
          >
            <View pointerEvents="none" style={[styles.picture, !isChosen && styles.faded]}>
              <Scaled width={WIDTH} height={heightOf(WIDTH)} to={(availableWidth - GAP) / 2}>
                <Poster {...content} selectTmp={key} size="small" />
              </Scaled>
              {isChosen ? (
                <>
                  <View style={styles.corner} />
                  <Iconfont name="dagou" size={20} color={Colors.bg3} style={styles.check} />
                </>
              ) : null}
            </View>
            <Text style={[type.label, isChosen && styles.chosen]}>{I18n.t(`scanConnectWifi.${name}`)}</Text>
          </Press>
        );
      })}
    </View>
  );
}

/**
 * `corner` is a square of 60 centred on the picture's top right corner. Turned by 45 degrees and
 * cut by the picture's `overflow`, it leaves a triangle behind the check mark.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', gap: GAP },
  template: { alignItems: 'center', gap: space.s },
  picture: { borderRadius: radius.badge, overflow: 'hidden' },
  faded: { opacity: 0.5 },
  corner: {
    position: 'absolute',
    top: -30,
    right: -30,
    width: 60,
    height: 60,
    transform: [{ rotate: '45deg' }],
    backgroundColor: `${Colors.black}66`,
  },
  check: { position: 'absolute', top: 3, right: 3 },
  chosen: { color: Colors.primary5 },
});
