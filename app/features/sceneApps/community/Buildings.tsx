import { useState } from 'react';
import { getSmartCommunityBuildingInfo } from '#/services/cloud/communityAreas';
import { AreaPage } from './AreaPage';
import { AreaStrip } from './AreaStrip';
import { Building } from './Building';
import type { KindProps } from './CommunityItemList';
import { useAreas } from './useAreas';

/** The devices at the doors of the buildings, one building at a time. */
export function Buildings({ network, top, onDevice }: KindProps) {
  const { query, areas } = useAreas(network, 'building', getSmartCommunityBuildingInfo);
  const [name, setName] = useState<string>();
  const chosen = Math.max(
    areas.findIndex(({ area }) => area === name),
    0,
  );
  const building = areas[chosen];
  return (
    <AreaPage
      query={query}
      top={top}
      foot={
        areas.length ? (
          <AreaStrip
            areas={areas.map(({ area }) => area)}
            chosen={chosen}
            onChoose={(index) => setName(areas[index]?.area)}
          />
        ) : undefined
      }
    >
      {() => building && <Building key={building.area} building={building} onDevice={onDevice} />}
    </AreaPage>
  );
}
