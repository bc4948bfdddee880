import { useState } from 'react';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { RowTools } from '../../RowTools';
import type { DeliveryTeamMember } from '../records';
import { setDeliveryTeamInfo } from '../reportCalls';
import { EntrySheet } from './EntrySheet';
import type { Entry } from './entryForms';
import { readRows, reportLists, useRemoval } from './listRows';
import { partKey } from './reportParts';

const t = I18n.t;

/** Lists the people whom the report names as the installer's team. The user can add and delete them. */
export function TeamRows({ network }: { network: NetworkRecord }) {
  const groupId = network.nimboGroupId;
  const [isAdding, setAdding] = useState(false);
  const query = useRead(partKey(network, 'team'), () => readRows(network, reportLists.team));
  const add = ({ username = '', title, phone }: Entry) => {
    trackEvent(eventRecords.evAddProjectMember, undefined, { network });
    return setDeliveryTeamInfo({ groupId, username, title, phone });
  };
  const remove = useRemoval(network, 'team', reportLists.team, 'deliveryReport.deleteTeamMembersFail', () =>
    toast.success(t('deliveryReport.deleteTeamMembersSuccess')),
  );
  const onRemove = ({ id }: DeliveryTeamMember) => {
    trackEvent(eventRecords.evDeleteProjectMember, undefined, { network });
    remove.run(id);
  };
  return (
    <Rows title={t('deliveryReport.team')}>
      <Reading query={query} failure={t('deliveryReport.getTeamState')}>
        {(projectTeam) =>
          projectTeam.map((member) => (
            <Row
              key={member.id}
              title={member.username}
              note={[member.title, member.phone].filter(Boolean).join(' · ')}
              control={
                <RowTools
                  name={member.username}
                  tools={[{ icon: 'shanchu', label: t('common.delete'), onPress: () => onRemove(member) }]}
                  disabled={remove.isBusy}
                />
              }
            />
          ))
        }
      </Reading>
      <Row icon="jia" title={t('deliveryReport.addTeamMember')} arrow={false} onPress={() => setAdding(true)} />
      <EntrySheet
        kind={isAdding ? 'projectMember' : undefined}
        network={network}
        part="team"
        onClosed={() => setAdding(false)}
        add={add}
      />
    </Rows>
  );
}
