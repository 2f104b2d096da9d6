/*
 * Creates or edits the step that opens a deep link, with the link and the app that should take it.
 * `useMobileStep` supplies the stored descriptor and the ways to save and cancel; the form's
 * values become an `OpenLinkStep` both for the preview and for saving. The app's name can be typed
 * or taken from what the device shows at the moment.
 */
import { useForm } from 'react-hook-form';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { StepType } from '../../../model/steps/index.ts';
import { type OpenLinkDescriptor, OpenLinkStep } from '../../../model/steps/script/index.ts';
import { itemOfMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { getMobileDeviceDetails } from '../../../trainer/store/selectors.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { invalid } from '../../kit/form.tsx';
import { useNotice } from '../../kit/notices.tsx';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { FormSection } from '../forms/form-section.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { readForegroundApp, UNKNOWN_APP } from '../mobile-steps/foreground-app.ts';
import { cancelForm, useMobileStep } from '../mobile-steps/use-mobile-step.ts';
import { GAP } from '../steps/sentence-parts.ts';
import styles from './deep-link.module.css';

type Values = Required<Pick<OpenLinkDescriptor, 'url' | 'packageName'>>;

/**
 * Reading, saving and cancelling must all use this same type.
 */
const type = StepType.OPEN_DEEP_LINK;

function OpenDeepLinkForm() {
  const text = useText('trainer');
  const notify = useNotice();
  const { isInApp, descriptor, cancel, save } = useMobileStep<OpenLinkDescriptor>(type);
  const platform = useAppSelector(getMobileDeviceDetails)?.platformName.toLowerCase();
  // Only picks the wording of the app section; with no device known it falls back to android.
  const system = platform === MobilePlatformEnum.Ios ? 'ios' : 'android';
  // The link is required and blanks alone don't count, while the package name may stay empty. With
  // `onTouched` an error first shows after the field is left, then follows each change.
  const form = useForm<Values>({
    defaultValues: { url: descriptor?.url ?? '', packageName: descriptor?.packageName ?? '' },
    resolver: resolverOf<Values>(({ url }) => (url.trim() ? {} : { url: invalid('required') })),
    mode: 'onTouched',
  });
  // The stored descriptor is spread first, so its other properties survive an edit and the two
  // fields win.
  const toStep = ({ url, packageName }: Values) => new OpenLinkStep({ ...descriptor, url, packageName });
  // Asks the device which app is in front. If that can't be told, the field keeps its text and a
  // notice says so; otherwise the answer replaces the text and marks the form as changed, as
  // typing would.
  const takeShownApp = async () => {
    const app = await readForegroundApp();
    if (app === UNKNOWN_APP) notify(text('trainer.mobile.open.deep.link.package.unknown'), { kind: 'error' });
    else form.setValue('packageName', app, { shouldDirty: true });
  };
  const packageLabel = text(`trainer.mobile.open.deep.link.package.section.label.${system}`);
  // The preview puts `GAP` where the link is still empty; `onSubmit` gets the values without it,
  // so the placeholder is never saved.
  return (
    <StepForm
      form={form}
      title={text('trainer.add.deep.link')}
      toItem={values => itemOfMobileStep(toStep({ ...values, url: values.url || GAP }))}
      handleCancel={cancel}
      onSubmit={values => save(toStep(values))}
    >
      <FormSection
        label={text('trainer.mobile.open.deep.link.link.section.label')}
        callToAction={text('trainer.mobile.open.deep.link.link.section.cta')}
        isFirst
      >
        <PatternField
          name="url"
          label={text('trainer.mobile.open.deep.link.link.section.url')}
          placeholder="myapp://orders/12"
          autoFocus
        />
      </FormSection>
      <FormSection
        label={packageLabel}
        callToAction={text(`trainer.mobile.open.deep.link.package.section.cta.${system}`)}
      >
        <div className={styles.app}>
          <PatternField name="packageName" ariaLabel={packageLabel} placeholder="com.example.app" />
          <IconButton
            iconName="smart_phone"
            ariaLabel={text('trainer.mobile.open.deep.link.package.section.refresh.label')}
            tooltip={text('trainer.mobile.open.deep.link.package.section.refresh.tooltip')}
            tooltipPlacement="left"
            disabled={isInApp}
            onClick={takeShownApp}
          />
        </div>
      </FormSection>
    </StepForm>
  );
}

export default formScreen(
  OpenDeepLinkForm,
  cancelForm(type),
  'trainer.cancel.step.create',
  'trainer.cancel.step.edit',
);
