import type { PageDraft } from './pageDrafts'
import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { useUnsaved } from '@/core/drafts/unsaved'
import { askConfirm, askYesNo } from '@/core/popups/dialogs'
import { usePageShown } from '@/core/router/pageMetadata'
import { i18n } from '@/locales/i18n'
import { tellChange } from '@/ui/lists/changes'
import { readPageDocument } from '../readPageDocument'
import { leavePageDraft, OpenPageDraft } from './pageDrafts'
import { isSent, PageSender } from './PageSender'
import { newSettings, settingsOf, trimmed } from './pageSettings'

/** What the editor was opened with: a Page's id, its address to read its source, or neither for a new one. */
export interface EditorAddress {
  initPageId?: string
  initUser?: string
  initPageName?: string
}

const wantsOwnChanges = async () => !(await askYesNo({ type: 'question', text: i18n.ts.draftIsOld })).canceled

/** A Page in the editor. Whatever the server doesn't have yet lies on the device soon after it was changed. */
export function useEditedPage(address: EditorAddress, { beginAnew }: {
  /** It's shown again, and by now the server may have another one. */
  beginAnew: () => void
}) {
  const { initPageId, initUser, initPageName } = address
  /** as the server has it; none for a new one */
  const saved = shallowRef<PageDocument>()
  /** what people change; none until it's loaded */
  const settings = ref<PageSettings>()
  const hasFailed = ref(false)
  /** whether it has opened with changes that were never saved */
  const isDraft = ref(false)
  /** changes whenever people get other settings than those that they were changing */
  const edition = ref(0)
  /** what the server has, to compare with */
  let savedText = ''
  const sender = new PageSender()
  /** Two requests at once could make two Pages of one. */
  const isBusy = ref(false)
  // The page cache keeps the editor, and may build it while nobody looks. Meanwhile other windows can go on with its draft.
  const isShown = usePageShown()
  let isOpen = isShown.value

  const isChanged = () => !!settings.value && JSON.stringify(settings.value) !== savedText
  // Visitors have nowhere to save it.
  const draft = $i && new OpenPageDraft(address, () =>
    isChanged() ? { settings: settings.value!, updatedAt: saved.value?.updatedAt ?? null } : undefined)
  if (!draft)
    useUnsaved({ isUnsaved: isChanged })

  async function ask(): Promise<PageDocument | undefined> {
    if (initPageId)
      return readPageDocument(await apiRequest('pages/show', { pageId: initPageId }))
    if (initUser)
      return readPageDocument(await apiRequest('pages/show', { username: initUser, name: initPageName! }))
  }

  async function load(): Promise<void> {
    let isDeleted = false
    try {
      saved.value = await ask()
    }
    catch (error) {
      console.warn('The Page could not be loaded:', error)
      isDeleted = isAPIError(error) && error.code === 'NO_SUCH_PAGE'
      if (!isDeleted) {
        hasFailed.value = true
        return
      }
    }
    // Whoever comes back begins anew.
    if (!isOpen)
      return
    const found = await draft?.open()
    // What was changed of a deleted Page can still become a new one.
    hasFailed.value = isDeleted && !found
    if (!hasFailed.value)
      await beginWith(found)
    letGoIfLeft()
  }

  async function beginWith(found: PageDraft | undefined): Promise<void> {
    if (found && saved.value && isSent(found.settings, saved.value)) {
      draft!.delete()
      return begin()
    }
    // Its changes were made to another state of the Page.
    const isOld = found && saved.value && found.updatedAt !== saved.value.updatedAt
    const isWanted = !isOld || await wantsOwnChanges()
    begin(isWanted ? found?.settings : undefined)
    // From now on its changes are made to this state.
    if (isOld && isWanted)
      draft!.save()
  }

  function begin(changed?: PageSettings): void {
    const original = saved.value ? settingsOf(saved.value) : newSettings()
    savedText = JSON.stringify(original)
    settings.value = changed ?? original
    isDraft.value = !!changed
    edition.value++
  }

  /** Goes back to what the server has. */
  async function discard(): Promise<void> {
    const { canceled } = await askConfirm({ type: 'warning', text: i18n.ts.discardDraft })
    if (canceled)
      return
    begin()
    draft?.delete()
  }

  watch(settings, (now, before) => {
    // What has just been opened isn't a change.
    if (now === before)
      draft?.scheduleSave()
  }, { deep: true })

  /** What the server has by now, if that isn't what the changes were made to. */
  async function savedElsewhere(): Promise<PageDocument | undefined> {
    const latest = await ask().catch(() => undefined)
    const isKnown = !latest || !saved.value?.updatedAt || latest.updatedAt === saved.value.updatedAt
    return isKnown || sender.hasMade(latest) ? undefined : latest
  }

  function letGoIfLeft(): void {
    if (!isOpen && !isBusy.value)
      draft?.letGo()
  }

  watch(isShown, async () => {
    isOpen = isShown.value
    letGoIfLeft()
    if (isOpen && !isBusy.value && (!isChanged() || (draft && !await draft.takeBack()) || await savedElsewhere()))
      beginAnew()
  }, { flush: 'sync' })
  onBeforeUnmount(() => {
    isOpen = false
    letGoIfLeft()
    draft?.stop()
  })

  async function whileBusy<T>(request: () => Promise<T>): Promise<T> {
    isBusy.value = true
    try {
      return await request()
    }
    finally {
      isBusy.value = false
      letGoIfLeft()
    }
  }

  /** Tells whether it was saved. Somebody may rather go on with what has been saved elsewhere. */
  async function save(): Promise<boolean> {
    const latest = await savedElsewhere()
    if (latest && !await wantsOwnChanges()) {
      draft?.save()
      saved.value = latest
      begin()
      return false
    }
    const pageId = saved.value!.id
    const sentText = JSON.stringify(settings.value)
    const sent = trimmed(JSON.parse(sentText))
    await sender.update(pageId, sent)
    savedText = sentText
    isDraft.value = false
    saved.value = { ...saved.value!, ...sent }
    // What was typed meanwhile has been made to this state.
    const updatedAt = await apiRequest('pages/show', { pageId }).then(page => page.updatedAt, () => '')
    saved.value = { ...saved.value, updatedAt }
    draft?.save()
    tellChange('pages')
    return true
  }

  /** Gives the address of the new Page's editor. `change` is made to what is sent, and not to what people see. */
  async function create(change = (settings: PageSettings) => settings): Promise<string> {
    const sentText = JSON.stringify(settings.value)
    const before: PageSettings = JSON.parse(sentText)
    const sent = change(trimmed(before))
    const { id, updatedAt } = await sender.create(sent)
    // What was typed meanwhile goes along.
    if (JSON.stringify(settings.value) !== sentText) {
      const { title, name } = settings.value!
      leavePageDraft(id, {
        settings: { ...settings.value!, title: title === before.title ? sent.title : title, name: name === before.name ? sent.name : name },
        updatedAt,
      })
    }
    forget()
    tellChange('pages')
    return `/pages/edit/${id}`
  }

  async function remove(): Promise<void> {
    await requestDeletion('pages/delete', { pageId: saved.value!.id })
    forget()
    tellChange('pages')
  }

  function forget(): void {
    settings.value = undefined
    draft?.delete()
  }

  load()

  return {
    saved,
    settings,
    hasFailed,
    isDraft,
    /** whether the device has room for the changes */
    isKept: draft?.isKept ?? ref(true),
    edition,
    isBusy,
    load,
    discard,
    save: () => whileBusy(save),
    create: (change?: Parameters<typeof create>[0]) => whileBusy(() => create(change)),
    remove: () => whileBusy(remove),
  }
}
