import { navigate, type ScreenProps } from '#/core/navigation';
import { LandingForm } from './LandingForm';

/** The page for a guest whose phone could not connect. */
export default function WifiConnectFail({ route: { params } }: ScreenProps<'WifiConnectFail'>) {
  return (
    <LandingForm
      kind="conFail"
      params={params}
      onNext={(imageFail, isEdit) => navigate('CustomizeFinish', { ...params, imageFail, isEdit })}
    />
  );
}
