import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLookOnly } from '../../shared/LookOnly';
import { blockWebsite } from '../changeGuard';
import { guardKey } from '../useGuarded';

type Props = { network: NetworkRecord; client: AclStaInfo; website: string };

/** A blocked website, with a button that allows it again. */
export function WebsiteRow({ network, client, website }: Props) {
  const allow = useWrite(() => blockWebsite(network, client, website, false), guardKey(network));
  return (
    <Row
      icon="web"
      title={website}
      control={
        <Button
          size="small"
          accessibilityLabel={I18n.t('guardKid.allowWebsite', { website })}
          disabled={isLookOnly(network)}
          loading={allow.isBusy}
          onPress={() => allow.run()}
        >
          {I18n.t('guardKid.allow')}
        </Button>
      }
    />
  );
}
