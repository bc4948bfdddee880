import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { HeaderBar } from '#/components/header/HeaderBar';
import { useHeader } from '#/components/header/useHeader';
import { pageColumn, useWholeWindow } from '#/components/pageWidth';
import { GradientRect } from '#/components/picture/GradientRect';
import { WithLateNotices } from '#/components/screen/LateNotice';
import { Pager } from '#/components/screen/Pager';
import { Tabs } from '#/components/screen/Tabs';
import { fill, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { TopButtons } from './TopButtons';

/** The background at the top, which fades into the page. */
const Ground = () => (
  <Svg style={fill} width="100%" height={260} viewBox="0 0 390 260" preserveAspectRatio="xMidYMin slice" aria-hidden>
    <GradientRect x={-400} width={1200} height={260} colors={['#DCE8FE', Colors.bg1]} />
    {[150, 100, 54].map((radius) => (
      <Circle key={radius} cx={352} cy={24} r={radius} fill={Colors.bg3} opacity={0.3} />
    ))}
  </Svg>
);

const Page = ({ children }: { children: ReactNode }) => (
  <ScrollView contentContainerStyle={[styles.content, pageColumn()]} showsVerticalScrollIndicator={false}>
    {children}
    <Text style={styles.slogan}>{I18n.t('userCenterIntl.slogan')}</Text>
  </ScrollView>
);

type Props = {
  personal: ReactNode;
  /** The second page, for partners. */
  company?: ReactNode;
  /**
   * The page that is shown first, if there are two when the tab opens. A company that comes later doesn't turn the
   * page.
   */
  firstPage: number;
};

/**
 * The frame of the tab "Me": a header and the user's own page. Partners switch between that and their company's page.
 */
export function UserCenterFrame({ personal, company, firstPage }: Props) {
  const title = I18n.t('userCenterIntl.me');
  useHeader({ title, hidden: true });
  useWholeWindow();
  const { width } = useWindowDimensions();
  const [page, setPage] = useState(company ? firstPage : 0);
  /** Pages are rendered once the user has opened them. */
  const [openedPages, setOpenedPages] = useState([page]);
  const openPage = (newPage: number) => {
    setPage(newPage);
    setOpenedPages((current) => [...new Set([...current, newPage])]);
  };
  const pages = [personal, company];
  return (
    <View style={styles.page}>
      <Ground />
      <HeaderBar title={title} noBack right={<TopButtons />} style={styles.header} />
      <WithLateNotices coveredHeight={0}>
        {company ? (
          <>
            <View style={[styles.tabs, pageColumn()]}>
              <Tabs
                tabs={[
                  { value: 0, label: I18n.t('userCenterIntl.personalPage') },
                  { value: 1, label: I18n.t('RegisterIntl.company') },
                ]}
                value={page}
                onChange={openPage}
              />
            </View>
            <Pager width={width} page={page} onPage={openPage} style={styles.fill}>
              {pages.map((content, index) =>
                openedPages.includes(index) ? <Page key={String(index)}>{content}</Page> : null,
              )}
            </Pager>
          </>
        ) : (
          <Page>{personal}</Page>
        )}
      </WithLateNotices>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.bg1 },
  header: { backgroundColor: 'transparent' },
  tabs: { paddingHorizontal: space.l },
  fill: { flex: 1 },
  content: { gap: space.m, padding: space.m, paddingBottom: space.xl },
  slogan: { ...type.note, color: Colors.text2, textAlign: 'center', paddingTop: space.m },
});
