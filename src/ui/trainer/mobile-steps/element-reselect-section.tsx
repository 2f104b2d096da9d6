import { useEffect, useRef } from 'react';
import { useController } from 'react-hook-form';
import type { OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import type { MobileFindDescriptor } from '../../../model/page/index.ts';
import { clearMobileElementHighlight, mobileFindOf } from '../../../trainer/store/actions/mobile.ts';
import { getTrainingTestType, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { activateSelection, cancelSelection } from '../../../trainer/store/slices/selections.ts';
import { useAppDispatch, useAppSelector, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementField } from '../forms/element-field.tsx';
import { usePickedTarget } from '../forms/use-picked-target.ts';
import { isFindComplete, selectorOfFind } from './mobile-finds.ts';

interface ElementReselectSectionProps {
  /** Of the form's field that holds the find descriptor. */
  name: string;
  label?: string;
  highlightType?: OverlayHighlightType;
  onChoose?: () => void;
}

/** The element of the app that a step works on. Where there is none yet, the device offers its elements at once. */
export function ElementReselectSection({
  name,
  label,
  highlightType,
  onChoose,
}: ElementReselectSectionProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const testType = useAppSelector(getTrainingTestType);
  const isPicking = useAppSelector(state => state.selections.displayingOverlay);
  const isInApp = useIsEditInApp();
  const { field } = useController({ name });
  const find: MobileFindDescriptor | undefined = field.value;

  const start = useRef(() => {
    if (isPicking || isInApp || isFindComplete(find)) return;
    dispatch(activateSelection(testType, 'element-reselect', highlightType));
  });
  useEffect(() => {
    start.current();
    return () => {
      dispatch(cancelSelection());
      if (isMobileTrainingSession(testType)) void dispatch(clearMobileElementHighlight());
    };
  }, [dispatch, testType]);

  const picked = usePickedTarget();
  const choose = useRef({ onChange: field.onChange, onChoose });
  choose.current = { onChange: field.onChange, onChoose };
  useEffect(() => {
    if (!picked) return;
    choose.current.onChange(mobileFindOf(picked));
    choose.current.onChoose?.();
  }, [picked]);

  const selector = selectorOfFind(find);
  return (
    <ElementField
      name={name}
      label={label ?? text('trainer.mobile.tap.target.element.select')}
      findDescriptor={isFindComplete(find) ? { type: find!.findType, selector } : undefined}
      {...(highlightType && { highlightType })}
    />
  );
}
