import { fireEvent, render, screen } from '@testing-library/react-native';
import { KIT_KIND, type WorkshopSchedule } from '../eventCalls';
import { EventPages } from './EventPages';

test.each([
  [0, ['attendance', 'enrolment']],
  [KIT_KIND, ['attendance']],
])('the figures of an event of kind %s open only lists that there are', (activityType, lists) => {
  const onPressStatistics = jest.fn();
  const event = { workshopCode: 'A1B2', activityType } as WorkshopSchedule;
  render(
    <EventPages event={event} visitors={5} registered={2} showsRegistered onPressStatistics={onPressStatistics} />,
  );
  for (const name of ['Attendance', 'Signed up']) fireEvent.press(screen.getByText(name));
  expect(onPressStatistics.mock.calls.flat()).toEqual(lists);
});
