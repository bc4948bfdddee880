import { useRef } from 'react';
import type { HeaderOptions } from '#/components/header/HeaderBar';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { KIT_KIND, type ScheduleTypeEntry } from '../eventCalls';
import { kindName } from '../kinds';
import { EVENTS_KEY } from '../lists/useEvents';
import { SignedInScreen } from '../SignedInScreen';
import { EventFields } from './EventFields';
import { bodyOf, KIT_DESCRIPTION, newForm } from './eventForm';
import { createEvent, type EventCreation } from './saveEvent';
import { useEventForm } from './useEventForm';

type Props = {
  route: { key: string };
  header: HeaderOptions;
  kinds: ScheduleTypeEntry[];
  isKit?: boolean;
  mayPublish: boolean;
  refresh?: () => void;
};

/** A form on which the user creates an event. After that, the page with the event's QR code replaces it. */
export function NewEvent({ route, header, kinds, isKit, mayPublish, refresh }: Props) {
  const rules = { isKit, mayPublish };
  const { form, isChanged, fields, ifValid } = useEventForm(
    () => (isKit ? newForm(KIT_KIND, KIT_DESCRIPTION) : newForm(kinds[0]?.type)),
    rules,
  );
  const creation = useRef<EventCreation>({}).current;
  const { activityType } = form;
  const save = useWrite(
    async () => {
      const code = await createEvent(creation, bodyOf(form, rules));
      refresh?.();
      return code;
    },
    [EVENTS_KEY],
    (code) => replace('QRCode', { ...code, activityType, typeName: kindName(kinds, activityType) }),
  );
  useHeader({ ...header, onBack: useWayBack(route, isChanged && !save.isBusy) });
  return (
    <SignedInScreen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} onPress={() => ifValid(save.run)}>
          {I18n.t('Workshop.create')}
        </Button>
      }
    >
      <EventFields {...{ kinds, isKit, mayPublish }} {...fields} />
    </SignedInScreen>
  );
}
