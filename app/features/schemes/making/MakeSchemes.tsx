import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { Tabs } from '#/components/screen/Tabs';
import { navigate, type ScreenProps, setParams } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { Introduction } from './Introduction';
import { SavedTab } from './SavedTab';
import { SceneTab } from './SceneTab';
import { schemeEdition } from './schemeEdition';
import { schemeText } from './schemeTexts';
import { track } from './track';

const NEW_TAB = 0;
const SAVED_TAB = 1;

/**
 * The page of quotes, with one tab to begin a new one and another for the saved ones. The first time, it explains what
 * quotes are.
 */
export default function MakeSchemes({ route }: ScreenProps<'MakeSchemes'>) {
  const { isSecondTime = false, selectTab = SAVED_TAB } = route.params ?? {};
  // The route holds the tab, so that other screens can choose it.
  const show = (tab: number) => setParams(route, { isSecondTime: true, selectTab: tab });
  useHeader({
    title: I18n.t('makeSchemes.quotes'),
    right: {
      label: schemeText('suggest'),
      onPress: () => navigate(schemeEdition().suggestions),
    },
  });
  if (!isSecondTime) return <Introduction onEnter={() => show(NEW_TAB)} />;

  const onPressTab = (tab: number) => {
    if (tab === selectTab) return;
    if (tab === SAVED_TAB) {
      track(eventRecords.evPressMySchemeTab);
      track(eventRecords.evMSSchemeList);
    } else track(eventRecords.evPressMakeSchemeTab);
    show(tab);
  };
  const tabs = (
    <Tabs
      tabs={[
        { value: NEW_TAB, label: I18n.t('makeSchemes.newTab') },
        { value: SAVED_TAB, label: I18n.t('makeSchemes.savedTab') },
      ]}
      value={selectTab}
      onChange={onPressTab}
    />
  );
  if (selectTab === SAVED_TAB) return <SavedTab top={tabs} onNew={() => show(NEW_TAB)} />;
  return (
    <Screen top={tabs}>
      <SceneTab />
    </Screen>
  );
}
