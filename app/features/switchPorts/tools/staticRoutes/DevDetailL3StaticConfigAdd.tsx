/*
 * Collects a static route from the user, checks it and stores it at the switch. `save` turns the
 * fields into a route with `routeOf` and shows faults at their fields; without faults it asks for
 * confirmation, with warnings about lost connections. The confirmed write goes to `storeRoute`,
 * which reads the routes again and repeats the checks before it changes anything. A form that was
 * sent without an answer is kept, so that the next save can recognise its route at the switch.
 */
import { useState } from 'react';
import { addressKeyboard } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToSave } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { CompareTwoObj } from '#/core/helpers/data';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { RouteKinds } from './RouteKinds';
import {
  cutsOff,
  isDefault,
  isNull,
  isSameRoute,
  NOWHERE,
  type RouteFaults,
  type RouteForm,
  routeFaults,
  routeOf,
  staticRoutesKey,
  storeRoute,
} from './staticRoutes';

/**
 * A form that adds a static route to a switch, or changes one (`routeConfig`): its destination, and the next router
 * (`gateway`) or that its packets are dropped (`isNowhere`).
 */
export default function DevDetailL3StaticConfigAdd({ route }: ScreenProps<'DevDetailL3StaticConfigAdd'>) {
  const t = I18n.t;
  const { network, item, fromNimbo, productType, l3StaticRouteList, routeConfig } = route.params;
  const [target, setTarget] = useState(routeConfig?.target ?? '');
  const [netmask, setNetmask] = useState(routeConfig?.netmask ?? '');
  const [gateway, setGateway] = useState(routeConfig?.gateway ?? '');
  // Only tells a null route from a normal one. Another interface of the opened route isn't kept
  // here; `routeOf` takes it from the stored route if the gateway is unchanged.
  const [intf, setIntf] = useState(routeConfig && isNull(routeConfig) ? NOWHERE : '');
  const [faults, setFaults] = useState<RouteFaults>({});
  const isNowhere = intf === NOWHERE;

  // Keeps the typed gateway even for a null route, so it is back when the user returns to the
  // normal kind. `routeOf` blanks it for the switch.
  const form = { target, netmask, gateway, intf };
  // State without a setter holds the form of the first render, as the base for `isTouched`.
  const [openedForm] = useState(form);

  /** What was sent without an answer. It may be stored. */
  const [unansweredForm, setUnansweredForm] = useState<RouteForm>();
  const write = useWrite(
    async () => {
      trackEvent(eventRecords.evSwitchSaveL3StaticConfig, { fromNimbo }, { network, item, productType });
      await storeRoute(route.params, form, routeConfig, unansweredForm).catch((error) => {
        // Other errors leave the earlier value alone, because a refused save doesn't settle what
        // became of the unanswered one.
        if (error instanceof Unanswered) setUnansweredForm(form);
        // Without this the write would end as if the route had been stored.
        throw error;
      });
    },
    staticRoutesKey(item),
    () => back(route),
  );

  const isTouched = !CompareTwoObj(form, openedForm);
  useHeader({
    title: t(routeConfig ? 'switch.l3EditRoute' : 'switch.l3StaticRouteAdd'),
    subtitle: getDeviceName(item),
    onBack: useWayBack(route, isTouched && !write.isBusy),
  });

  /** Shows what is wrong with the form. If nothing is, asks about the risks and saves the route. */
  const save = () => {
    // Made without the old route, so `interface` is just '' or `NOWHERE`. The checks below need no
    // more than that.
    const newRoute = routeOf(form);
    // Leaves out the route being changed, which would otherwise be reported as a duplicate of
    // itself.
    const otherRoutes = l3StaticRouteList.filter((entry) => !routeConfig || !isSameRoute(entry, routeConfig));
    const newFaults = routeFaults(newRoute, otherRoutes);
    // Also set when empty, which removes the messages of the last attempt.
    setFaults(newFaults);
    if (Object.keys(newFaults).length) return;
    // Any change of an existing default route is a risk, even of its gateway alone. A new one is a
    // risk only if it drops its packets.
    const changesDefaultRoute = (routeConfig && isDefault(routeConfig)) || (isNowhere && isDefault(newRoute));
    const warnings: string[] = [];
    if (changesDefaultRoute) warnings.push(t('switch.l3DefaultRoute'));
    if (cutsOff(newRoute, item.ip)) warnings.push(t('switch.l3WayIn', { ip: item.ip }));
    askToSave(warnings.join('\n'), write.run);
  };

  /** Draws a text field of the form, with what is wrong with it. */
  const renderField = (
    name: keyof RouteFaults,
    label: string,
    value: string,
    setValue: (text: string) => void,
    placeholder: string,
  ) => (
    <Field label={label} required error={faults[name]}>
      <Input
        value={value}
        onChangeText={(text) => {
          // Pasted addresses often bring spaces, which would fail the check. Typing in one field
          // clears the faults of all, since a mask can make a destination valid.
          setValue(text.trim());
          setFaults({});
        }}
        placeholder={placeholder}
        keyboardType={addressKeyboard}
      />
    </Field>
  );
  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        <Button
          type="primary"
          loading={write.isBusy}
          // After a failed save the switch may hold another route than the form.
          disabled={!!routeConfig && !isTouched && !unansweredForm}
          onPress={save}
        >
          {t('common.save')}
        </Button>
      }
    >
      <RouteKinds />
      <Card>
        {renderField('target', t('switch.l3StaticTarget'), target, setTarget, t('switch.l3TargetTips'))}
        {renderField('netmask', t('switch.l3Mask'), netmask, setNetmask, '255.255.255.0')}
        <Field label={t('switch.l3RouteType')}>
          <Segments
            value={intf}
            onChange={setIntf}
            options={[
              { value: '', label: t('switch.l3NormalRoute') },
              { value: NOWHERE, label: t('switch.l3NullRoute') },
            ]}
          />
        </Field>
        {isNowhere ? null : renderField('gateway', t('switch.l3StaticRouteNethop'), gateway, setGateway, '192.168.1.1')}
      </Card>
    </Screen>
  );
}
