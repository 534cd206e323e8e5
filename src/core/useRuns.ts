import { onScopeDispose } from 'vue'

type IsLate = () => boolean

/** What is on the screen can be asked for anew while answers are under way. Those that belong to an earlier run come too late. */
export interface Runs {
  begin: () => IsLate
  /** for a request within the present run */
  join: () => IsLate
}

/** Lets only the latest answer count, and none when whoever asked has gone. */
export function useRuns(): Runs {
  let run = 0

  function join(): IsLate {
    const mine = run
    return () => mine !== run
  }

  function begin(): IsLate {
    run++
    return join()
  }

  onScopeDispose(begin)

  return { begin, join }
}
