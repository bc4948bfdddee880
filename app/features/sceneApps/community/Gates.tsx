import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { tones } from '#/components/theme';
import { getSmartCommunityGateInfo } from '#/services/cloud/communityAreas';
import { AreaPage } from './AreaPage';
import type { KindProps } from './CommunityItemList';
import { deviceState } from './deviceState';
import { useAreas } from './useAreas';

/** Lists the gates of each area with their states. */
export function Gates({ network, top }: KindProps) {
  const { query } = useAreas(network, 'gate', getSmartCommunityGateInfo);
  return (
    <AreaPage query={query} top={top}>
      {(areas) =>
        areas.map(({ area, data }) => (
          <Rows key={area} title={area || '--'}>
            {data.map((gate) => {
              const { tone, name } = deviceState(gate);
              return (
                <Row
                  key={gate.id}
                  icon="gate"
                  iconColor={tones[tone].text}
                  title={gate.deviceName ?? ''}
                  right={<StatusBadge text={name} tone={tone} />}
                />
              );
            })}
          </Rows>
        ))
      }
    </AreaPage>
  );
}
