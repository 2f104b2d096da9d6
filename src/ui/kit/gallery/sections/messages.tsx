/*
 * Sets out the ways the kit speaks to the user: banners, loading signs, notices, a dialog, a
 * sliding pane and empty states. The banners, loading signs and empty states are drawn at once,
 * while the notices, the dialog and the pane wait for a button. The dialog's visibility is held
 * here, whereas the pane is opened through the trigger that its host hands to the main content.
 */
import { useState } from 'react';
import { AlertBanner } from '../../alert-banner.tsx';
import { PrimaryButton, SecondaryButton, TextButton } from '../../buttons.tsx';
import { EmptyStatePanel, InfoEmptyState } from '../../empty-states.tsx';
import { Icon } from '../../icon.tsx';
import { Loading } from '../../loading.tsx';
import { ModalDialog } from '../../modal-dialog.tsx';
import { useNotice } from '../../notices.tsx';
import { PairedSubmitButtons } from '../../paired-submit-buttons.tsx';
import { SlidingPaneHost } from '../../sliding-pane.tsx';
import { Sample } from '../gallery.tsx';

/**
 * Each color gives one narrow banner and is its key, so none may occur twice. As const keeps the
 * literal names instead of widening them to string. Success is drawn outlined, the other four
 * filled.
 */
const colors = ['primary', 'success', 'warning', 'error', 'neutral'] as const;

export default function Messages() {
  // Works only below a NoticeStack, whose provider it talks to. Neither call below sets persist,
  // so a notice goes after six seconds, and pressing the same button while its text is still shown
  // adds no second one.
  const notify = useNotice();
  // ModalDialog stays mounted and only gets this flag. Its cross, the Escape key and a click on
  // the backdrop all end in the same onClose, which sets it back to false.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Sample title="Banners">
        <div style={{ display: 'grid', gap: 8, width: 400 }}>
          <AlertBanner color="error" alertTitle="Step 8 failed" onClose={() => {}}>
            “Total” reads “€ 1,020.00”, not “€ 1,200.00”.
          </AlertBanner>
          {colors.map(color => (
            <AlertBanner
              key={color}
              color={color}
              narrow
              variant={color === 'success' ? 'outlined' : 'filled'}
              icon={<Icon name="info" size="sm" ariaLabel="" />}
              action={<TextButton size="small" label="Undo" />}
            >
              Three steps were deleted.
            </AlertBanner>
          ))}
        </div>
      </Sample>
      <Sample title="Waiting">
        <div>
          <Loading />
        </div>
        <div>
          <Loading variant="ai" message="Writing the code" />
        </div>
        <div>
          <Loading isInline message="Loading tests" />
        </div>
      </Sample>
      <Sample title="Notices">
        <SecondaryButton label="Saved" onClick={() => notify('The test is saved.', { kind: 'success' })} />
        <SecondaryButton
          label="Failed"
          onClick={() => notify('The test could not be saved. Check the connection.', { kind: 'error' })}
        />
      </Sample>
      <Sample title="Dialog">
        <SecondaryButton label="Open dialog" id="open-dialog" onClick={() => setOpen(true)} />
        <ModalDialog
          open={isOpen}
          title="Close without saving?"
          subtitle="“Log in and order” has 3 changes that are not saved."
          onClose={() => setOpen(false)}
          actions={
            <>
              <SecondaryButton label="Discard changes" />
              <PrimaryButton label="Save and close" />
            </>
          }
        >
          What was recorded since the last save is lost when you close the trainer now.
        </ModalDialog>
      </Sample>
      <Sample title="Panes">
        <SlidingPaneHost
          main={trigger => (
            <SecondaryButton
              label="Open pane"
              id="open-pane"
              onClick={() => trigger({ targetKey: 'variable', triggerProps: {} })}
            />
          )}
          slides={[
            {
              key: 'variable',
              title: 'New variable',
              // The host supplies both callbacks. Cancel is passed on as it is, while submit is
              // wrapped so that the pane receives an empty object as its result and not the click
              // event.
              render: ({ onCancel, onSubmit }) => (
                <div style={{ padding: 16 }}>
                  <p style={{ marginBottom: 16 }}>A form stands here.</p>
                  <PairedSubmitButtons handleCancel={onCancel} handleSubmit={() => onSubmit({})} />
                </div>
              ),
            },
          ]}
        />
      </Sample>
      <Sample title="Nothing yet">
        <EmptyStatePanel
          title="No variables yet"
          description="A variable holds a value that several steps use, such as an e-mail address."
          primaryAction={<PrimaryButton label="Add variable" startIcon="add" />}
          secondaryAction={<TextButton label="Learn more" endIcon="launch" />}
        />
      </Sample>
      <Sample title="Introduction">
        <InfoEmptyState
          summary="Test your interfaces"
          body="Send a request and check what comes back."
          learnMore={<TextButton label="Learn more" endIcon="launch" />}
        />
      </Sample>
    </>
  );
}
