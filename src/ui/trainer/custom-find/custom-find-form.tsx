/*
 * Lets the user write a CSS or XPath query for an element and choose what the step does with it,
 * then stores the result as a step. One set of form values feeds validation, the item built from
 * possibly unfinished input, and saving, which dispatches a different action for a variable, an
 * assertion and an act on the element. The find type steers the rest: it decides which actions are
 * offered and which properties can be compared, so changing it also resets the fields that depend
 * on it. An edited step is taken once, when the form opens, and parts of it are carried over into
 * what is saved.
 */
import { useMemo, useRef } from 'react';
import { type UseFormReturn, useForm, useWatch } from 'react-hook-form';
import { FindType } from '../../../model/page/index.ts';
import { isPresence, StepType } from '../../../model/steps/index.ts';
import { getEffectiveAccountFeatures } from '../../../trainer/store/account-features.ts';
import { saveAssertionStep, toAssertionItem } from '../../../trainer/store/actions/assertions.ts';
import { cancelFindOneStep, saveFindOneStep, saveNewFindStep } from '../../../trainer/store/actions/finds.ts';
import { saveCreateVariableStep } from '../../../trainer/store/actions/variables.ts';
import { getFindActionTypes } from '../../../trainer/store/find-configuration/action-types.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { readAssertionInputs } from '../assertion/assertion-inputs.ts';
import { AssertionOptionsFields } from '../assertion/assertion-options-fields.tsx';
import { type AssertionInputs, comparatorOf, startingValues } from '../assertion/assertion-values.ts';
import { ComparisonFields } from '../assertion/comparison-fields.tsx';
import { ExpectedValueFields } from '../assertion/expected-value-fields.tsx';
import { ActionInputFields } from '../find-one/action-input-fields.tsx';
import { toActionOptions } from '../find-one/find-one-values.ts';
import { useConditionalWrap } from '../forms/conditional-wrap.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { type NameOfProperty, usePropertyNames } from '../forms/property-options.ts';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';
import {
  actionItem,
  type CustomFindAction,
  type CustomFindValues,
  createsVariable,
  customFindInitialValues,
  findDescriptorOf,
  targetOfFind,
  validateCustomFind,
  variableOf,
} from './custom-find-values.ts';
import { VariableOfFindFields } from './variable-of-find-fields.tsx';

/**
 * The first entry is also where a new step starts: the assertion inputs fall back to index 0 here,
 * and the initial find type falls back to index 0 of the choices. The two agree because useChoices
 * adds to the end of this list.
 */
const offeredFinds = [FindType.FIND_FIRST, FindType.FIND_LAST, FindType.FIND_ALL];

/**
 * Builds the options of the three selects together, since the actions are keyed by the same find
 * types that the first select offers. The lookups with a non-null assertion further down rely on
 * that.
 */
function useChoices(step: EditedStep | undefined, isCondition: boolean) {
  const text = useText('trainer');
  const billing = useAppSelector(state => state.billing);
  return useMemo(() => {
    // An edited step may use a find type that is not offered for new steps. It is appended,
    // because otherwise the select would fall back to the first type and saving would change the
    // step's query.
    const own = step?.findDescriptor?.type;
    const finds = own && !offeredFinds.includes(own) ? [...offeredFinds, own] : offeredFinds;
    // Takes the group first and the value second, so it can be passed to map: option('by') turns
    // 'xpath' into an option labelled with the text custom.find.by.xpath.
    const option = (kind: string) => (value: string) => ({
      value,
      label: text(`custom.find.${kind}.${value}`),
    });
    const check = { value: StepType.ASSERTION, label: text('custom.find.action.check') };
    const variable = { value: StepType.CREATE_VARIABLE, label: text('custom.find.action.variable') };
    // Which acts are offered depends on the account's features, so billing has to stay among the
    // memo's dependencies.
    const acts = toActionOptions(getFindActionTypes(undefined, getEffectiveAccountFeatures(billing)), text);
    // Inside a conditional the step has to yield a yes or no, so the check is the one action left,
    // here and for all elements.
    const ofOne = isCondition ? [check] : [...acts, check, variable];
    // A step keeps what it does, also where no new one would do it.
    const ofStep = own === FindType.FIND_ALL ? acts.filter(({ value }) => value === step?.stepType) : [];
    // Order matters, as the first entry is the default. A new find of all elements starts with the
    // check, while an edited one that double-clicks all elements gets check, variable,
    // double-click, provided the account's acts include it.
    const ofAll = isCondition ? [check] : [check, variable, ...ofStep];
    return {
      findTypes: finds.map(option('type')),
      selectorTypes: ['css_query', 'xpath'].map(option('by')),
      actions: Object.fromEntries(
        finds.map(type => [type, type === FindType.FIND_ALL ? ofAll : ofOne]),
      ) as Record<string, CustomFindAction[]>,
    };
  }, [step, isCondition, billing, text]);
}

/**
 * A step that is no assertion is passed on as undefined, so its data is not read as a comparison.
 * The properties follow from the find type alone, because no element has been picked on a page.
 */
const inputsOf = (step: EditedStep | undefined, findType: string, nameOf: NameOfProperty): AssertionInputs =>
  readAssertionInputs(
    step?.stepType === StepType.ASSERTION ? step : undefined,
    targetOfFind(findType),
    false,
    nameOf,
  );

/** The user writes the query that finds the element, and says what happens to it. */
function CustomFindForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const cursor = useNextStepIndex();
  // The ref holds on to the step of the first render. Later changes in the store do not reach the
  // open form, and the memos that depend on the step see a stable object.
  const current = useAppSelector(state => getStep(state, stepIndex)) as EditedStep | undefined;
  const step = useRef(current).current;
  const nameOf = usePropertyNames();
  const { title, wrap } = useConditionalWrap();
  const isCondition = Boolean(wrap.wrapInConditional);
  const choices = useChoices(step, isCondition);
  // The argument is computed on each render, but a ref keeps the first result, so the defaults
  // stay those the form opened with even when the choices change later.
  const initial = useRef(
    customFindInitialValues(
      step,
      choices,
      inputsOf(step, step?.findDescriptor?.type ?? offeredFinds[0], nameOf),
      nameOf,
    ),
  ).current;
  // Validation gets the current values together with the expected value the form opened with,
  // which validateComparison takes as the saved one.
  const form = useForm<CustomFindValues>({
    defaultValues: initial as never,
    resolver: resolverOf(values => validateCustomFind(values, initial.expectedValue)),
    mode: 'onChange',
  });
  // Watched here so that a new find type renders the action select again with the actions of that
  // type.
  const findType: string = useWatch({ control: form.control, name: 'findType' }).value;

  // Describes the found element in the shape of one picked with the mouse. The findOptions come
  // from the edited step and not from the form values; leaving them out would drop them on saving.
  const targetOf = (values: CustomFindValues) => ({
    listener: 'mouse-select',
    selectionType: 'element',
    findDescriptor: findDescriptorOf(values, step),
    ...(step?.findOptions && { findOptions: step.findOptions }),
  });
  // The wrap is spread after the values, so its conditional settings win over fields of the same
  // name.
  const assertionOf = (values: CustomFindValues) => ({
    ...values,
    ...wrap,
    assertionType: comparatorOf(values),
  });
  // Has to cope with a form that is not filled in yet: GAP takes the place of an empty query,
  // variable name or expected value. With all three empty, a variable step gets GAP as both query
  // and name. save builds its objects from the values as typed, so these gaps do not pass into it.
  const toItem = (given: CustomFindValues) => {
    const values = { ...given, selectorPattern: given.selectorPattern || GAP };
    const target = targetOf(values);
    if (createsVariable(values.actionType.value)) {
      const variable = variableOf({ ...values, variableName: values.variableName || GAP }, target);
      return { listener: 'set-variable', variable, findDescriptor: target.findDescriptor };
    }
    // Variable and assertion have their own shapes; what remains acts on the element and is built
    // by actionItem, which gets the query with its gap already filled.
    if (values.actionType.value !== StepType.ASSERTION) return actionItem(values, step);
    const assertion = assertionOf(values);
    return toAssertionItem(target, { ...assertion, expectedValue: assertion.expectedValue || GAP });
  };
  // Follows the same three cases as toItem, but with one store action for each. The variable and
  // its find share a single target, since findDescriptorOf makes a new uuid on each call for a
  // changed query and two calls would yield two different elements.
  const save = (values: CustomFindValues): Promise<unknown> => {
    const target = targetOf(values);
    if (createsVariable(values.actionType.value)) {
      // A step that is being edited keeps its own index. A new one has none yet, so the variable
      // is recorded at the index where the next step goes.
      const variable = { ...variableOf(values, target), flowStepIndex: stepIndex ?? cursor };
      return dispatch(
        saveCreateVariableStep(variable, stepIndex, undefined, undefined, target.findDescriptor),
      );
    }
    if (values.actionType.value === StepType.ASSERTION) {
      return dispatch(saveAssertionStep(assertionOf(values), target, stepIndex));
    }
    // Starts from a copy of the edited step, so settings that this form does not touch survive.
    const item = actionItem(values, step);
    const formName = 'Custom Find Form';
    return stepIndex
      ? dispatch(saveFindOneStep(item, stepIndex, step as object | undefined, formName))
      : dispatch(saveNewFindStep(item, formName));
  };
  return (
    <StepForm
      form={form}
      title={isCondition ? title : text('trainer.add.find')}
      toItem={toItem}
      handleCancel={() => dispatch(cancelFindOneStep())}
      onSubmit={save}
    >
      <OwnQueryFields form={form} choices={choices} />
      <FormField
        _component="select"
        name="actionType"
        label={text('find.one.action')}
        data={choices.actions[findType]!}
      />
      <FieldsOfAction form={form} step={step} isCondition={isCondition} />
    </StepForm>
  );
}

interface OwnQueryFieldsProps {
  form: UseFormReturn<CustomFindValues>;
  choices: ReturnType<typeof useChoices>;
}

/**
 * The find type and the selector type sit side by side above the query. Both are plain form
 * fields; the find type alone has a handler, because other fields depend on it.
 */
function OwnQueryFields({ form, choices }: OwnQueryFieldsProps) {
  const text = useText('trainer');
  const nameOf = usePropertyNames();
  return (
    <div className={fields.group}>
      <div className={fields.pair}>
        <FormField
          _component="select"
          name="findType"
          label={text('custom.find.type')}
          data={choices.findTypes}
          _handleChange={(_, { value }) => {
            // Keeps the chosen action if the new find type offers it too, and otherwise takes the
            // first one. Going from the first element to all elements turns a click into a check,
            // while a variable stays a variable.
            const [first] = choices.actions[value]!;
            const isOffered = choices.actions[value]!.some(
              option => option.value === form.getValues('actionType').value,
            );
            if (!isOffered) form.setValue('actionType', first!);
            // The comparison is reset even when the action stays, since a count and an element's
            // attributes have no property in common here. Passing undefined for the step gives
            // fresh starting values instead of those of the saved assertion.
            const { assertionType, elementAttrProp } = startingValues(inputsOf(undefined, value, nameOf));
            form.setValue('assertionType', assertionType);
            form.setValue('elementAttrProp', elementAttrProp);
          }}
        />
        <FormField
          _component="select"
          name="selectorType"
          label={text('custom.find.by')}
          data={choices.selectorTypes}
        />
      </div>
      <PatternField name="selectorPattern" ariaLabel={text('custom.find.pattern')} isCode autoFocus />
    </div>
  );
}

interface FieldsOfActionProps {
  form: UseFormReturn<CustomFindValues>;
  step: EditedStep | undefined;
  isCondition: boolean;
}

/**
 * Picks the fields that belong to the chosen action. The hooks stand above the early returns and
 * have to stay there, as React needs the same hooks in the same order on each render.
 */
function FieldsOfAction({ form, step, isCondition }: FieldsOfActionProps) {
  const text = useText('trainer');
  const nameOf = usePropertyNames();
  // Without a name the whole form is watched, because the comparison fields are given all the
  // values.
  const values = useWatch({ control: form.control }) as CustomFindValues;
  const { actionType, findType } = values;
  // The memo depends on the string inside the find type and not on the option object, so typing in
  // another field does not read the inputs again on that account.
  const inputs = useMemo(() => inputsOf(step, findType.value, nameOf), [step, findType.value, nameOf]);
  if (createsVariable(actionType.value)) return <VariableOfFindFields findType={findType.value} />;
  if (actionType.value === StepType.KEYPRESS) {
    return <FormField name="keyString" label={text('keypress.keys')} placeholder="a[ENTER]" />;
  }
  if (actionType.value !== StepType.ASSERTION) return <ActionInputFields stepType={actionType.value} />;
  // Lets the comparison fields set several form fields in one call, each key being a field name.
  // The casts are needed because the names are known only at run time.
  const change = (changes: object) => {
    for (const [name, value] of Object.entries(changes)) form.setValue(name as never, value as never);
  };
  const common = { values, inputs, change };
  // A presence check compares with nothing, so the expected value is left out. A condition also
  // loses the assertion options, which include what happens on failure.
  return (
    <>
      <ComparisonFields {...common} isPageKnown={false} />
      {!isPresence(comparatorOf(values)) && <ExpectedValueFields {...common} />}
      {!isCondition && <AssertionOptionsFields showOnFailure />}
    </>
  );
}

export default formScreen(CustomFindForm, cancelFindOneStep, 'find.one.escape');
