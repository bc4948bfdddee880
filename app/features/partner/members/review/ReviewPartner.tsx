/*
 * Collects a first order's amount and picture, the partner's focus and an optional coupon, then
 * passes them to `sendReview`. That function spends the coupon before it certifies the partner, so
 * a failure can leave the work half done. The form therefore keeps one progress object for all its
 * attempts, and locks the coupon once it is spent or may be. On success it refreshes the list it
 * was opened from, goes back and shows a notice. Opened without a partner or role, the page offers
 * the way to the list instead.
 */
import { useRef, useState } from 'react';
import { Text } from 'react-native';
import { ChoiceField } from '#/components/form/ChoiceField';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import type { UploadPicture } from '#/components/media/ImageUploader';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { PartnerCoupon } from '../../accounts/partnerCalls';
import { chooseFrom } from '../chooseFrom';
import { COUPONS_KEY } from '../coupons/couponRules';
import { FocusRows } from '../FocusRows';
import { isFocusComplete, noFocus } from '../focus';
import { PictureField } from '../PictureField';
import { orderAmount, shownAmount } from './orderAmount';
import { PARTNERS_KEY } from './registeredPartners';
import { readOpenCoupons, sendReview } from './sendReview';

type Route = ScreenProps<'ReviewPartner'>['route'];

/**
 * With unit "$", amount 50 and code "A1" this gives "$50 · A1".
 */
const couponName = ({ couponCode, currencyUnit, amount }: PartnerCoupon) => `${currencyUnit}${amount} · ${couponCode}`;

/**
 * A form on which a distributor reviews a new partner: it asks for the partner's first order, a coupon to deduct from
 * it, and what the partner works on.
 */
function ReviewForm({ route, params }: { route: Route; params: NonNullable<Route['params']> }) {
  const t = I18n.t;
  const { item, roleInfo, refresh } = params;
  // The coupons belong to the partner, so his id is in the key. `readOpenCoupons` returns an empty
  // list for a partner without an id, and otherwise keeps only coupons in state 1.
  const coupons = useRead([COUPONS_KEY, item.userId, 'open'], () => readOpenCoupons(item));
  // Holds the plain number without commas; they are added only for display. Typing "12,345.678"
  // stores "12345.67", and the field shows "12,345.67".
  const [amount, setAmount] = useState('');
  const [picture, setPicture] = useState<UploadPicture>();
  const [focus, setFocus] = useState(noFocus);
  const [coupon, setCoupon] = useState<PartnerCoupon>();
  // Set through `onSpent` and not reset while the form is open. If the coupon could still be
  // changed after a failed attempt, the next one might spend a second coupon.
  const [isSpent, setSpent] = useState(false);
  // Errors appear only after the first press on submit, and from then on follow the input.
  const [isChecked, setChecked] = useState(false);
  // The same object must survive every render, because `sendReview` records in it how far an
  // attempt came. With a new object, a retry would lose that record.
  const progress = useRef<ChangeProgress>({}).current;

  const write = useWrite(
    sendReview,
    [PARTNERS_KEY],
    () => {
      // Missing when the route was opened without it. Otherwise it refetches the partner list, so
      // that the new state shows there.
      refresh?.();
      back(route);
      tell('Common.Notice', t('Partner.submitSuccess'));
    },
    { name: `review ${item.documentId}` },
  );
  const { isBusy } = write;
  const isComplete = isFocusComplete(focus);
  // An empty text counts as 0, so "", "0" and "0.00" are all refused, while "5." passes.
  const hasAmount = Number(amount) > 0;
  // `noFocus` is compared by identity: any other focus object counts as input.
  const isFilledIn = !!(amount || picture || focus !== noFocus);
  useHeader({
    title: t('Partner.reviewTitle'),
    subtitle: item.companyName,
    onBack: useWayBack(route, isFilledIn && !isBusy),
  });
  const submit = () => {
    // Comes before the check, so that a refused submit also marks the fields at fault.
    setChecked(true);
    if (!hasAmount || !picture || !isComplete) return toast.showCenterTips(t('Partner.incomplete'));
    const onSpent = () => setSpent(true);
    // The amount may still end in a point while it is typed; "12." is sent as "12". Without a
    // coupon, `sendReview` plans only the certifying step.
    write.run(progress, { item, roleInfo, amount: amount.replace(/\.$/, ''), picture, focus, coupon, onSpent });
  };
  // The coupon card stays while a coupon is chosen, even if a later read no longer lists it.
  return (
    <Screen
      foot={
        <Button type="primary" loading={isBusy} onPress={submit}>
          {t('Partner.submit')}
        </Button>
      }
    >
      <Card title={t('Partner.firstOrder')}>
        <Field
          label={t('Partner.orderAmount')}
          required
          error={isChecked && !hasAmount ? t('Partner.orderAmountNull') : undefined}
        >
          <Input
            value={shownAmount(amount)}
            onChangeText={(text) => setAmount(orderAmount(text))}
            keyboardType="decimal-pad"
            clear
            editable={!isBusy}
          />
        </Field>
        <PictureField
          label={t('Partner.orderPicture')}
          error={isChecked && !picture ? t('Partner.poImageNull') : undefined}
          onChange={setPicture}
        />
      </Card>
      <FocusRows focus={focus} onChange={setFocus} disabled={isBusy} />
      <Reading query={coupons} failure={t('Workshop.couponError')} loading={null}>
        {(list) =>
          list.length || coupon ? (
            <Card>
              <ChoiceField
                label={t('Workshop.voucher')}
                value={coupon && couponName(coupon)}
                disabled={isBusy || isSpent}
                onPress={() => chooseFrom(t('Workshop.voucher'), list, couponName, setCoupon)}
              />
              {coupon ? null : <Text style={type.note}>{t('Workshop.couponNotUseTip1')}</Text>}
            </Card>
          ) : null
        }
      </Reading>
      {isChecked && !isComplete ? <Notice tone="danger" text={t('Partner.industryTip')} /> : null}
    </Screen>
  );
}

function NoneChosen() {
  const t = I18n.t;
  useHeader({ title: t('Partner.reviewTitle') });
  return (
    <Screen>
      <Empty
        icon="mystaff"
        title={t('Partner.noneChosen')}
        action={t('Partner.registeredMng')}
        onAction={() => replace('PartnerMng')}
      />
    </Screen>
  );
}

/** Certifies a partner by his first order. For distributors. */
export default function ReviewPartner({ route }: ScreenProps<'ReviewPartner'>) {
  const { params } = route;
  // The route's parameters are optional, so both values are checked here. `ReviewForm` is a
  // component of its own, and its hooks can rely on them being present.
  return params?.item && params.roleInfo ? <ReviewForm route={route} params={params} /> : <NoneChosen />;
}
