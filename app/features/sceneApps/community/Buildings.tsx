import { useState } from 'react';
import { getSmartCommunityBuildingInfo } from '#/services/cloud/communityAreas';
import { AreaPage } from './AreaPage';
import { AreaStrip } from './AreaStrip';
import { Building } from './Building';
import type { KindProps } from './CommunityItemList';
import { useAreas } from './useAreas';

/** Shows the devices at the doors of a building. The user chooses the building at the foot of the page. */
export function Buildings({ network, top, onDevice }: KindProps) {
  const { query, areas } = useAreas(network, 'building', getSmartCommunityBuildingInfo);
  const [chosenArea, setChosenArea] = useState<string>();
  // The first building is shown until the user chooses another one.
  const chosenIndex = Math.max(
    areas.findIndex(({ area }) => area === chosenArea),
    0,
  );
  const building = areas[chosenIndex];
  return (
    <AreaPage
      query={query}
      top={top}
      foot={
        areas.length ? (
          <AreaStrip
            areas={areas.map(({ area }) => area)}
            chosenIndex={chosenIndex}
            onChoose={(index) => setChosenArea(areas[index]?.area)}
          />
        ) : undefined
      }
    >
      {() => building && <Building key={building.area} building={building} onDevice={onDevice} />}
    </AreaPage>
  );
}
