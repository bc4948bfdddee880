import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

type Props = {
  /** Each Wi-Fi, with what applies to its guests. */
  guests: { name: string; facts: string[] }[];
  onEdit: () => void;
  onEnd: () => void;
  isBusy: boolean;
  mayEnd: boolean;
  /** The guests can reach clients of other networks. */
  reachOthers?: boolean;
};

const isVilla = () =>
  (store.getState().internet.smartSceneArray[0] as { scene?: string } | undefined)?.scene === 'VILLA';

/**
 * Shows the Wi-Fis for guests, each with its VLAN and its limits. The switch ends them all, a press on a Wi-Fi edits
 * it.
 */
export function GuestRows({ guests, onEdit, onEnd, isBusy, mayEnd, reachOthers }: Props) {
  const t = I18n.t;
  // The chain shows that nothing leads from the guests to other clients. If they reach them, nothing is barred in it.
  const picture = getImage(t(`imgPath.VisitorWifi_${isVilla() ? 'jiaju' : 'visitorIsolation'}`));
  return (
    <>
      <Card>
        <Picture source={reachOthers && picture.kind === 'chain' ? { ...picture, links: 'radio' } : picture} />
      </Card>
      <Rows>
        <SwitchRow title={t('domain.visitorWifi')} value loading={isBusy} disabled={!mayEnd} onChange={onEnd} />
        {guests.map(({ name, facts }) => (
          <Row key={name} icon="wifi" title={name} note={facts.join(' · ')} disabled={isBusy} onPress={onEdit} />
        ))}
      </Rows>
    </>
  );
}
