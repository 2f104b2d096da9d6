import { useFormContext, useWatch } from 'react-hook-form';
import { clearVisualSelectionState } from '../../../trainer/store/slices/training.ts';
import { Icon } from '../../kit/icon.tsx';
import { TabGroup } from '../../kit/tab-group.tsx';
import { useAppDispatch, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementReselectSection } from '../mobile-steps/element-reselect-section.tsx';
import { type TapValues, TargetKind } from './tap-values.ts';
import { VisualFindSection } from './visual-find-section.tsx';

const kinds = [TargetKind.element, TargetKind.visual];

/** What is tapped: an element of the app, or an area that is known by its looks. */
export function TapTargetChooser({ hasVisualFind }: { hasVisualFind: boolean }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isInApp = useIsEditInApp();
  const { setValue } = useFormContext<TapValues>();
  const [targetKind, find] = useWatch<TapValues, ['targetKind', 'findDescriptor']>({
    name: ['targetKind', 'findDescriptor'],
  });
  const element = (
    <ElementReselectSection
      name="findDescriptor"
      onChoose={() => {
        setValue('findPrompt', '');
        dispatch(clearVisualSelectionState());
      }}
    />
  );
  if (!hasVisualFind) return element;
  return (
    <TabGroup
      tabVariant="radio"
      ariaLabel={text('trainer.mobile.tap.target')}
      headers={[
        { label: text('trainer.mobile.tap.target.element'), disabled: isInApp && !find },
        {
          label: (
            <>
              {text('trainer.mobile.tap.target.visual')}
              <Icon
                name="ai_stars_gradient"
                size="xs"
                ariaLabel={text('trainer.mobile.tap.target.visual.icon')}
              />
            </>
          ),
        },
      ]}
      selectedTabIndexExternal={kinds.indexOf(targetKind)}
      setSelectedTabIndexExternal={index =>
        setValue('targetKind', kinds[index]!, { shouldDirty: true, shouldValidate: true })
      }
    >
      {element}
      <VisualFindSection />
    </TabGroup>
  );
}
