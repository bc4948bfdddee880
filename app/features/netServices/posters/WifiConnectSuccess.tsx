/*
 * Passes the form's picture on to `WifiConnectFail` as `imageSuccess`, beside the params gathered
 * so far.
 */
import { navigate, type ScreenProps } from '#/core/navigation';
import { LandingForm } from './LandingForm';

/** The page for a guest who is connected. */
export default function WifiConnectSuccess({ route: { params } }: ScreenProps<'WifiConnectSuccess'>) {
  return (
    <LandingForm
      kind="conSuccess"
      params={params}
      onNext={(imageSuccess, isEdit) => navigate('WifiConnectFail', { ...params, imageSuccess, isEdit })}
    />
  );
}
