/*
 * Shows checkboxes, switches, chips and tabs in their various states. The controls are given
 * starting values such as `defaultChecked` and `initialToggleState` and no change handlers, so the
 * section keeps no state of its own. The tabs are drawn in a loop over the variants with the same
 * content, which leaves the look as the difference between them.
 */
import { LabsChip, LabsFeatureType, TagChip } from '../../chips.tsx';
import { TabGroup } from '../../tab-group.tsx';
import { CheckboxInput, ToggleSwitch } from '../../toggles.tsx';
import { Sample } from '../gallery.tsx';

/**
 * Controls without a visible label get an `ariaLabel`, since the page tests run over this section
 * too and a nameless control would count as a fault. In the tab groups the three children stand in
 * the order of the three headers; a header is a plain string, or an object where it needs more, as
 * for the disabled one.
 */
export default function Controls() {
  return (
    <>
      <Sample title="Checkbox">
        <CheckboxInput ariaLabel="off" />
        <CheckboxInput ariaLabel="on" defaultChecked />
        <CheckboxInput ariaLabel="some" indeterminate />
        <CheckboxInput ariaLabel="disabled" disabled />
        <CheckboxInput ariaLabel="disabled, on" disabled defaultChecked />
        <CheckboxInput ariaLabel="medium" size="medium" defaultChecked />
      </Sample>
      <Sample title="Switch">
        <ToggleSwitch label="Capture hovers" />
        <ToggleSwitch label="Scroll along" initialToggleState />
        <ToggleSwitch label="Not now" disabled />
        <ToggleSwitch ariaLabel="alone" initialToggleState />
      </Sample>
      <Sample title="Chips">
        <TagChip label="checkout" />
        <TagChip label="smoke" color="primary" icon="tags" iconTooltip="Label" />
        <TagChip label="passed" color="success" />
        <TagChip label="healed" color="warning" />
        <TagChip label="failed" color="error" />
        <TagChip label="nightly" onDelete={() => {}} />
        <TagChip label="Aiko" avatar={{ name: 'Aiko' }} size="medium" clickable />
        <TagChip label="outlined" variant="outlined" color="primary" />
        <TagChip label="disabled" disabled onDelete={() => {}} />
      </Sample>
      <Sample title="Stages">
        <LabsChip featureType={LabsFeatureType.EarlyAccess} />
        <LabsChip featureType={LabsFeatureType.PrivateBeta} />
        <LabsChip featureType={LabsFeatureType.InternalBeta} disabled />
      </Sample>
      {(['standard', 'pill', 'chip', 'radio'] as const).map(tabVariant => (
        <Sample key={tabVariant} title={`Tabs, ${tabVariant}`}>
          <TabGroup
            ariaLabel={tabVariant}
            tabVariant={tabVariant}
            showDivider
            headers={['Request', 'Response', { label: 'Variables', disabled: true }]}
          >
            <div>What is sent.</div>
            <div>What came back.</div>
            <div>None.</div>
          </TabGroup>
        </Sample>
      ))}
    </>
  );
}
