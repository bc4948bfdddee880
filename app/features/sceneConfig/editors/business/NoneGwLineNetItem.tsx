import type { ScreenProps } from '#/core/navigation';
import { NoneGwAddressForm } from '../address/NoneGwAddressForm';
import { WiredEditor } from './WiredEditor';

/** Edits a wired network of a project without a gateway. */
export default function NoneGwLineNetItem({ route }: ScreenProps<'NoneGwLineNetItem'>) {
  const { needSetIp = false, upLinkStatus } = route.params;
  return (
    <WiredEditor route={route} options={{ needSetIp }}>
      {(item, change) => <NoneGwAddressForm value={item} onChange={change} upLinkStatus={upLinkStatus} />}
    </WiredEditor>
  );
}
