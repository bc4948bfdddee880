import { navigate, type ScreenProps } from '#/core/navigation';
import { ResultPage } from './ResultPage';

/** The result of the creation, for installers outside China. */
export default function CreateNetSuccess3({ route }: ScreenProps<'CreateNetSuccess3'>) {
  const { networkData } = route.params;
  return (
    <ResultPage
      created={route.params}
      onWifi={(network) =>
        navigate('CreateNetSetWifi3', { network, networkData, isGotoNetworkDetail: true, isNeedGotoHome: true })
      }
    />
  );
}
