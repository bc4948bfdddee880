import { tell } from '#/components/overlay/tell';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { offerCall } from './hotline';
import { RoomCard } from './RoomCard';
import { StepFrame } from './StepFrame';
import { schemeEdition } from './schemeEdition';
import { roomRefusal } from './schemeLimits';
import { peopleIn, roomForm, schemeRooms } from './schemeNeeds';
import type { RoomCondition } from './schemeRecords';
import { openNextStep, useAnswers } from './schemeSteps';
import { schemeText } from './schemeTexts';
import { track } from './track';

/**
 * A step of making a quote: asks which kinds of rooms there are, how many, and how many people are in each. If there
 * are too many people for this kind of place, offers a call to the hotline.
 */
export default function MSPlaceSelect({ route }: ScreenProps<'MSPlaceSelect'>) {
  const { scheme } = route.params;
  const [rooms, changeRooms] = useAnswers(scheme, 'rooms', 'MSPlaceSelect', roomForm);
  const changeRoom = (room: RoomCondition) =>
    changeRooms(rooms.map((otherRoom) => (otherRoom.index === room.index ? room : otherRoom)));

  /** Says what is missing in the answers, or puts them into the request for the quote and opens the next step. */
  const onNext = () => {
    const chosenRooms = rooms.filter(({ selected }) => selected);
    if (!chosenRooms.length) return tell('common.notice', schemeText('noRooms'));
    const refusal = chosenRooms.map(roomRefusal).find(Boolean);
    if (refusal) return tell('common.notice', refusal);
    const people = schemeEdition().countsPeople ? peopleIn(rooms) : 0;
    if (people > scheme.staNmberMax) return offerCall(I18n.t('makeSchemes.internetNeedsExceedLimitError'));
    const { gateways, aps } = scheme.sceneReq;
    aps.rooms = schemeRooms(rooms, gateways.smb_classify);
    // The gateway step begins with this number of people, also after it has changed.
    const { gateway } = scheme.answers;
    if (gateway && people !== scheme.staNumber) scheme.answers.gateway = { ...gateway, staNumber: people || 1 };
    scheme.staNumber = people;
    track(eventRecords.SceneSelect, scheme);
    openNextStep(scheme, 'MSPlaceSelect');
  };
  return (
    <StepFrame scheme={scheme} step="MSPlaceSelect" question={schemeText('whichRooms')} onNext={onNext}>
      {rooms.map((room) => (
        <RoomCard key={room.index} room={room} onChange={changeRoom} />
      ))}
    </StepFrame>
  );
}
