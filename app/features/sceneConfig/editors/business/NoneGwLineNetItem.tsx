import type { ScreenProps } from '#/core/navigation';
import { NoneGwAddressForm } from '../address/NoneGwAddressForm';
import { WiredEditor } from './WiredEditor';

/** One network of cables where there is no gateway. */
export default function NoneGwLineNetItem({ route }: ScreenProps<'NoneGwLineNetItem'>) {
  const { needSetIp = false, upLinkStatus } = route.params;
  return (
    <WiredEditor route={route} options={{ needSetIp }}>
      {(item, change) => <NoneGwAddressForm value={item} onChange={change} upLinkStatus={upLinkStatus} />}
    </WiredEditor>
  );
}
