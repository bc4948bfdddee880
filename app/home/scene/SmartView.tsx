import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { sceneCard } from '#/components/scene/sceneCards';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { useRead } from '#/core/useRead';
import { printersKey, readPrinters } from '#/features/netServices';
import { SmartViewPrePare } from '#/features/smartScene';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';

type Props = ScreenProps<'SmartView'>['route']['params'];

/** Explains cloud printing as long as the home has no printer. */
function PrintingIntroduction({ network, curSene }: Props) {
  const { data } = useRead(printersKey(network), () => readPrinters(network));
  return data?.length === 0 ? <SmartViewPrePare network={network} curSene={curSene} /> : null;
}

/** Shows one item of the family tab, such as cloud printing, with the card that it has in the installers' edition. */
export default function SmartView({ route }: ScreenProps<'SmartView'>) {
  const { network, curSene } = route.params;
  useHeader({ title: curSene.name, subtitle: network.networkName });
  const navigation = useNavigation();
  const [loadingText, toggleLoadingModal] = useState('');
  const Card = sceneCard(curSene.key);
  // The tab uses the card's reads, so it needn't be told of changes.
  const cardProps = { navigation, network, fromNimbo: true, toggleLoadingModal, updateApplyStatus: () => {} };
  return (
    <Screen>
      {Card ? <Card {...cardProps} /> : null}
      {curSene.key === sceneProgramKeyList.cloudPrint.key ? <PrintingIntroduction {...route.params} /> : null}
      <LoadingModal visible={!!loadingText} txt={loadingText} />
    </Screen>
  );
}
