/*
 * Shows the form in which a scroll step for a mobile device is created or edited. The step's
 * descriptor becomes form values through toScrollValues, and toStep turns the values back into a
 * step, both for the item that StepForm is given and for saving. The way of the finger can be
 * typed or drawn. For drawing, useRetraining sets the store's mobile scroll state to waiting, and
 * the descriptor that arrives there is written into the fields. That state outlives the form, so
 * it is set back after a swipe and when the form goes away.
 */
import { useEffect, useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { setMobileScrollState } from '../../../mobile/shared/actions.ts';
import { StepType } from '../../../model/steps/index.ts';
import { ScrollStep, type ScrollStepDescriptor, ScrollType } from '../../../model/steps/script/index.ts';
import { itemOfMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { Advanced } from '../forms/form-section.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { ValueSelect } from '../forms/value-select.tsx';
import { ElementReselectSection } from '../mobile-steps/element-reselect-section.tsx';
import { cancelForm, useMobileStep } from '../mobile-steps/use-mobile-step.ts';
import {
  directionOf,
  mostScrollAttempts,
  type ScrollValues,
  scrollDirections,
  toCoordinates,
  toElement,
  toScrollDescriptor,
  toScrollValues,
  validateScroll,
} from './scroll-values.ts';

const type = StepType.SCROLL;
const kinds = Object.values(ScrollType);

function ScrollStepForm() {
  const text = useText('trainer');
  const { isInApp, descriptor, cancel, save } = useMobileStep<ScrollStepDescriptor>(type);
  // A new step has no descriptor, and the empty object then yields the defaults: the whole screen,
  // downwards, 10 attempts and no way.
  const form = useForm<ScrollValues>({
    defaultValues: toScrollValues(descriptor ?? {}),
    resolver: resolverOf(validateScroll),
    mode: 'onTouched',
  });
  const { setValue } = form;
  // Watched, not just read, because the fields below change with the kind of scroll and the form
  // must render again for that.
  const scrollType = useWatch({ control: form.control, name: 'scrollType' });
  const { id, disabled, description } = descriptor ?? {};
  // The form has no fields for these three, and toScrollDescriptor builds its result from the
  // fields alone, so they are carried over here or would be lost on saving. Empty ones are left
  // out altogether.
  const own = { ...(id && { id }), ...(disabled && { disabled }), ...(description && { description }) };
  const toStep = (values: ScrollValues) => new ScrollStep({ ...own, ...toScrollDescriptor(values) });

  const retraining = useRetraining(({ coordinates }) => {
    // A scroll that comes without coordinates leaves the fields as they are.
    if (!coordinates) return;
    // Read at the moment of the swipe, so that the kind and the element chosen last are the ones
    // that count.
    const { scrollWithinTarget, scrollType: kind } = form.getValues();
    const isWithin = kind === ScrollType.ScrollWithinElement;
    // Only a scroll within an element measures its way against that element; the other kinds keep
    // shares of the screen. Using retraining inside its own callback works because the callback
    // runs in an effect, when the constant has long been set.
    const swipe = isWithin ? toElement(coordinates, scrollWithinTarget, retraining.screen) : coordinates;
    const changed = { ...toCoordinates(swipe), scrollDirection: directionOf(swipe) };
    // Way and direction come from the same swipe and are written together, so that they cannot
    // contradict each other.
    for (const [name, value] of Object.entries(changed)) {
      setValue(name as keyof ScrollValues, value, { shouldDirty: true, shouldValidate: true });
    }
  });
  // The way belongs to the direction in which it led.
  const forgetWay = () => {
    // An empty swipe gives four empty strings. With all four empty, toScrollDescriptor leaves the
    // coordinates out of the step.
    for (const [name, value] of Object.entries(toCoordinates({})))
      setValue(name as keyof ScrollValues, value);
  };
  return (
    <StepForm
      form={form}
      title={text('trainer.add.scroll')}
      toItem={values => itemOfMobileStep(toStep(values))}
      handleCancel={cancel}
      onSubmit={values => save(toStep(values))}
    >
      <ValueSelect
        name="scrollType"
        label={text('trainer.mobile.scroll.type')}
        options={kinds.map(value => ({ value, label: text(`trainer.mobile.scroll.type.${value}`) }))}
      />
      <ValueSelect
        name="scrollDirection"
        label={text('trainer.mobile.scroll.direction')}
        options={scrollDirections.map(value => ({
          value,
          label: text(`trainer.mobile.scroll.direction.${value}`),
        }))}
        onChange={forgetWay}
      />
      {scrollType === ScrollType.ScrollWithinElement && (
        <ElementReselectSection
          key="within"
          name="scrollWithinTarget"
          label={text('trainer.mobile.scroll.within')}
        />
      )}
      {scrollType === ScrollType.ScrollToElement && (
        <>
          <ElementReselectSection key="to" name="scrollToTarget" label={text('trainer.mobile.scroll.to')} />
          <FormField
            name="maxScrollAttempts"
            type="number"
            min={1}
            max={mostScrollAttempts}
            label={text('trainer.mobile.scroll.attempts')}
          />
        </>
      )}
      <Advanced isUsed={descriptor?.coordinates !== undefined}>
        <p className={fields.help}>{text('trainer.mobile.scroll.way')}</p>
        <div className={fields.pair}>
          <FormField name="fromXPercent" type="number" label={text('trainer.mobile.scroll.from.x')} />
          <FormField name="fromYPercent" type="number" label={text('trainer.mobile.scroll.from.y')} />
        </div>
        <div className={fields.pair}>
          <FormField name="toXPercent" type="number" label={text('trainer.mobile.scroll.to.x')} />
          <FormField name="toYPercent" type="number" label={text('trainer.mobile.scroll.to.y')} />
        </div>
        <div>
          <SecondaryButton
            startIcon="drag"
            size="small"
            disabled={isInApp || retraining.isWaiting}
            label={text(
              retraining.isWaiting ? 'trainer.mobile.scroll.retrain.now' : 'trainer.mobile.scroll.retrain',
            )}
            onClick={retraining.begin}
          />
        </div>
      </Advanced>
    </StepForm>
  );
}

/** The next swipe on the device is the one that the step shall do. */
function useRetraining(take: (descriptor: ScrollStepDescriptor) => void) {
  const dispatch = useAppDispatch();
  const scroll = useAppSelector(state => state.training.mobile.scroll);
  const screen = useAppSelector(state => state.training.mobile.windowSize);
  const stepDescriptor = scroll?.stepDescriptor;
  // The callback is a new function on each render. Through the ref the effect below calls the
  // newest one without depending on it; as a dependency it would make the effect run again on
  // every render.
  const latest = useRef(take);
  latest.current = take;
  // Runs when another descriptor arrives. The form takes it first, and only then is the state set
  // back.
  useEffect(() => {
    if (!stepDescriptor) return;
    latest.current(stepDescriptor);
    // From now on swipes move the device, and nothing else.
    dispatch(setMobileScrollState());
  }, [stepDescriptor, dispatch]);
  // The cleanup runs when the form goes away, so that leaving in the middle of waiting does not
  // leave the device in that mode.
  useEffect(() => () => void dispatch(setMobileScrollState()), [dispatch]);
  return {
    isWaiting: scroll?.isRetrainingScroll ?? false,
    screen: screen ?? { width: 0, height: 0 },
    // The button is disabled while isRetrainingScroll is set, so a second start cannot come before
    // the first has ended.
    begin: () =>
      dispatch(
        setMobileScrollState({ isEditingScrollStep: true, isRetrainingScroll: true, preventScroll: false }),
      ),
  };
}

export default formScreen(
  ScrollStepForm,
  cancelForm(type),
  'trainer.cancel.step.create',
  'trainer.cancel.step.edit',
);
