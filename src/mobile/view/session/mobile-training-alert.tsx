/*
 * Shows a banner for the alert type held in the store, and nothing when there is none. Closing it
 * goes through the store too: the type is cleared there, and the next render returns null.
 */
import { memo } from 'react';
import { AlertBanner } from '../../../ui/kit/alert-banner.tsx';
import { Icon } from '../../../ui/kit/icon.tsx';
import { useAppDispatch, useAppSelector } from '../../../ui/shell/store-hooks.ts';
import { RichText } from '../../../ui/shell/texts/rich-text.tsx';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import { HelpDocsLink } from '../../../ui/trainer/forms/help-docs-link.tsx';
import { setMobileTrainingAlertType } from '../../shared/actions.ts';
import { MobileTrainingAlertType } from '../../shared/vocabulary.ts';

/**
 * Each value is the key of the explanation and, with .title added, of the heading, so both texts
 * must exist. The Record type makes the compiler ask for an entry when an alert type is added.
 */
const texts: Record<MobileTrainingAlertType, string> = {
  [MobileTrainingAlertType.GetPageSourceTimeout]: 'trainer.mobile.alert.timeout',
  [MobileTrainingAlertType.NonDebuggableWebView]: 'trainer.mobile.alert.webview',
};

/** What the device can't do, and why. */
export const MobileTrainingAlert = memo(function MobileTrainingAlert() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  // The component takes no props, so with memo it renders again only when a value it reads through
  // its hooks changes.
  const type = useAppSelector(state => state.training.mobile.trainingAlertType);
  if (!type) return null;
  return (
    <AlertBanner
      color="error"
      icon={<Icon name="error" ariaLabel="" />}
      alertTitle={text(`${texts[type]}.title`)}
      onClose={() => dispatch(setMobileTrainingAlertType())}
    >
      <RichText namespace="trainer" textKey={texts[type]} />{' '}
      <RichText
        namespace="trainer"
        textKey="trainer.mobile.alert.help"
        components={{ help: <HelpDocsLink slug="testing-in-webviews"> </HelpDocsLink> }}
      />
    </AlertBanner>
  );
});
