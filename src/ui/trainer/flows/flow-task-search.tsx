import { useState } from 'react';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { RollbarUtil } from '../../../model/page/index.ts';
import { type Flow, FlowType } from '../../../model/steps/index.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { useNotice } from '../../kit/notices.tsx';
import { useGetApiWrapper } from '../../shell/api-wrapper.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useMissingList } from '../forms/use-missing-list.ts';
import { flowSearchAnalyticsAction } from './flow-search-analytics.ts';
import styles from './flows.module.css';

const MOST_RESULTS = 10;

interface FlowTaskSearch {
  /** Absent until the search for these words has been run. */
  found: Flow[] | undefined;
  isSearching: boolean;
  search: () => Promise<void>;
}

/** Finds flows by what they do, whatever their names are. */
export function useFlowTaskSearch(
  flows: readonly Flow[],
  words: string,
  mobilePlatform?: string,
): FlowTaskSearch {
  const text = useText('trainer');
  const notify = useNotice();
  const dispatch = useAppDispatch();
  const getApi = useGetApiWrapper();
  const workspaceId = useAppSelector(state => state.organizations.current ?? '');
  const isMobile = useAppSelector(isMobileTrainingSession);
  const [result, setResult] = useState<{ words: string; ids?: (string | null | undefined)[] }>();

  const search = async () => {
    const query = {
      task_description: words.trim(),
      limit: MOST_RESULTS,
      flow_type: isMobile ? FlowType.MOBILE : FlowType.ZEREZUZEZO,
      ...(isMobile && {
        mobile_platform: Object.values(MobilePlatformEnum).find(
          platform => platform === mobilePlatform?.toLowerCase(),
        ),
      }),
    };
    setResult({ words });
    try {
      const api = await getApi();
      const response = await api.flows.queryFlowsByTask(workspaceId, query);
      dispatch(flowSearchAnalyticsAction(query, response, 'flow selection'));
      setResult({ words, ids: (response.flows ?? []).map(flow => flow.invariant_id) });
    } catch (error) {
      RollbarUtil.error('Flows could not be searched by what they do', error);
      dispatch(flowSearchAnalyticsAction(query, undefined, 'flow selection'));
      setResult(undefined);
      notify(text('trainer.import.flows.by.task.failed'), { kind: 'error' });
    }
  };
  const current = result?.words === words ? result : undefined;
  return {
    found: current?.ids?.flatMap((id): Flow[] => flows.filter(flow => flow.invariant_id === id).slice(0, 1)),
    isSearching: current !== undefined && !current.ids,
    search,
  };
}

/** In place of flows, where none has the words in its name. */
export function NoFlows({ found, isSearching, search, hasFilter }: FlowTaskSearch & { hasFilter: boolean }) {
  const text = useText('trainer');
  const missing = useMissingList('flows');
  const reason = found ? 'by.task.none' : hasFilter ? 'none' : 'empty';
  return (
    <div className={styles.none}>
      <p role="status">{missing ?? text(`trainer.import.flows.${reason}`)}</p>
      {hasFilter && !found && (
        <SecondaryButton
          label={text('trainer.import.flows.by.task')}
          disabled={isSearching}
          onClick={() => void search()}
        />
      )}
    </div>
  );
}
