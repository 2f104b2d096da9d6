import { listOf } from '../../find/selectors/index.ts';
import { quoted, say } from '../../model/page/index.ts';
import { impossible, reach } from '../finding/reach.ts';
import { TargetGone } from '../finding/target.ts';
import type { ChoiceAnswer } from '../page-host/contract.ts';
import { StepFailure } from '../step-failure.ts';
import { providePaths } from '../values/files.ts';
import type { Verbs } from './verbs.ts';

export const fieldVerbs: Verbs<'select' | 'set_files'> = {
  select: ({ find, selectOptions, selectOptionType }, run) => {
    let isToPress = selectOptions.isPressed;
    return run.onElement(find, async target => {
      await reach(run, target, 'typing', 'choose an option of');
      if (isToPress) await run.session.hosts.call(target.frame, 'pressList', [target.key]);
      // The page may draw the list anew with it.
      isToPress = false;
      const { frame, key, phrase } = target;
      const options = run.value(selectOptions);
      const choose = async () => {
        run.beginToAct();
        const answer = await run.session.hosts.call(frame, 'choose', [key, options, selectOptionType]);
        if ('problem' in answer) run.recall.finishActing();
        return answer;
      };
      const isOver = (answer: ChoiceAnswer) => 'text' in answer || answer.problem === 'gone';
      // The options of many lists depend on another choice, and are fetched after it.
      const choice = await run.until(choose, isOver, run.patience.act);
      if ('problem' in choice && choice.problem === 'gone') throw new TargetGone();
      if ('text' in choice)
        return choice.text ? say`Chose ${quoted(choice.text)} in ${phrase}.` : say`Cleared ${phrase}.`;
      const wanted = [options.value, options.text, options.position, options.index].find(
        each => each != null,
      );
      throw new StepFailure(
        say`Could not choose ${quoted(String(wanted ?? 'any'))} in ${phrase}: ${choice.problem}.`,
      );
    });
  },

  set_files: ({ find, files }, run) =>
    run.onElement(find, async target => {
      const key = await run.ask(target, 'fileInput');
      if (!key) throw impossible('give files to', target.phrase, say`it takes none`);
      const paths = await providePaths(run, files);
      run.goOn();
      const { session, objectId } = await run.session.hosts.elementHandle(target.frame, key);
      await session.send('DOM.setFileInputFiles', { files: paths, objectId: objectId! });
      if (!files.length) return say`Gave no file to ${target.phrase}.`;
      return say`Gave ${listOf(files.map(({ name }) => quoted(name ?? '')))} to ${target.phrase}.`;
    }),
};
