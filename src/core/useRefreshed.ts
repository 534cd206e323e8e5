import { shallowRef, watch } from 'vue'
import { useInterval } from './useInterval'
import { useRuns } from './useRuns'

/**
 * What a server says, asked for at once and then every `period` milliseconds. A failure leaves the last answer.
 * With a `subject`, that is what's asked about: another one is asked about at once, and without one nothing is asked.
 */
export function useRefreshed<Answer, Subject = true>(
  ask: (subject: Subject) => Promise<Answer>,
  period: number,
  subject: () => Subject | null | undefined = () => true as Subject,
) {
  const answer = shallowRef<Answer>()
  const hasFailed = shallowRef(false)
  const runs = useRuns()

  async function load(): Promise<void> {
    const asked = subject()
    if (!asked)
      return
    // A slow server may be asked again before it has answered: then each answer counts.
    const isLate = runs.join()
    hasFailed.value = false
    try {
      const given = await ask(asked)
      if (!isLate())
        answer.value = given
    }
    catch (error) {
      console.warn('What is asked for again and again could not be loaded:', error)
      if (!isLate())
        hasFailed.value = true
    }
  }

  useInterval(load, period, { immediate: true, afterMounted: true })
  watch(subject, () => {
    runs.begin()
    answer.value = undefined
    void load()
  })
  return { answer, hasFailed, load }
}
