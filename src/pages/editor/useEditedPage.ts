import type { Ref, ShallowRef } from 'vue'
import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { onActivated, onBeforeUnmount, onDeactivated, ref, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { askConfirm, askYesNo } from '@/core/popups/dialogs'
import { usePageShown } from '@/core/router/pageMetadata'
import { i18n } from '@/locales/i18n'
import { tellChange } from '@/ui/lists/changes'
import { readPageDocument } from '../readPageDocument'
import { deletePageDraft, readPageDraft, writePageDraft } from './pageDrafts'
import { newSettings, settingsOf, trimmed } from './pageSettings'

/** What the editor was opened with: a Page's id, its address to read its source, or neither for a new one. */
export interface EditorAddress {
  initPageId?: string
  initUser?: string
  initPageName?: string
}

interface EditedPage {
  /** as the server has it; none for a new one */
  saved: Readonly<ShallowRef<PageDocument | undefined>>
  /** what people change; none until it's loaded */
  settings: Ref<PageSettings | undefined>
  hasFailed: Readonly<Ref<boolean>>
  /** whether it has opened with changes that were never saved */
  isDraft: Readonly<Ref<boolean>>
  /** changes whenever people get other settings than those that they were changing */
  edition: Readonly<Ref<number>>
  load: () => Promise<void>
  /** Goes back to what the server has. */
  discard: () => Promise<void>
  save: () => Promise<void>
  /** Gives the address of the new Page's editor. `change` is made to what is sent, and not to what people see. */
  create: (change?: (settings: PageSettings) => PageSettings) => Promise<string>
  remove: () => Promise<void>
}

/** ms after the last change */
const pauseBeforeKeeping = 500

const editorOf = (pageId: string) => `edit/${pageId}`

/** A Page in the editor. Whatever the server doesn't have yet lies on the device soon after it was changed. */
export function useEditedPage({ initPageId, initUser, initPageName }: EditorAddress, { beginAnew }: {
  /** It's shown again, and by now the server may have another one. */
  beginAnew: () => void
}): EditedPage {
  const address = initPageId ? editorOf(initPageId) : initUser ? `source/${initUser}/${initPageName}` : 'new'
  const saved = shallowRef<PageDocument>()
  const settings = ref<PageSettings>()
  const hasFailed = ref(false)
  const isDraft = ref(false)
  const edition = ref(0)
  /** what the server has, to compare with */
  let savedText = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  let isBusy = false

  const isChanged = () => !!settings.value && JSON.stringify(settings.value) !== savedText

  async function ask(): Promise<PageDocument | undefined> {
    if (initPageId)
      return readPageDocument(await apiRequest('pages/show', { pageId: initPageId }))
    if (initUser)
      return readPageDocument(await apiRequest('pages/show', { username: initUser, name: initPageName! }))
  }

  async function load(): Promise<void> {
    try {
      saved.value = await ask()
      hasFailed.value = false
    }
    catch (error) {
      console.warn('The Page could not be loaded:', error)
      hasFailed.value = true
      return
    }
    const draft = readPageDraft(address)
    // Its changes were made to another state of the Page.
    const isOld = draft && saved.value && draft.updatedAt !== saved.value.updatedAt
    const isWanted = !isOld || !(await askYesNo({ type: 'question', text: i18n.ts._pages.draftIsOld })).canceled
    begin(isWanted ? draft?.settings : undefined)
    // From now on its changes are made to this state.
    if (isOld && isWanted)
      keep()
  }

  function begin(draft?: PageSettings): void {
    const original = saved.value ? settingsOf(saved.value) : newSettings()
    savedText = JSON.stringify(original)
    settings.value = draft ?? original
    isDraft.value = !!draft
    edition.value++
  }

  async function discard(): Promise<void> {
    const { canceled } = await askConfirm({ type: 'warning', text: i18n.ts._pages.discardDraft })
    if (canceled)
      return
    begin()
    forget()
  }

  function forget(): void {
    clearTimeout(timer)
    timer = undefined
    deletePageDraft(address)
  }

  function keep(): void {
    clearTimeout(timer)
    timer = undefined
    if (isChanged())
      writePageDraft(address, { settings: settings.value!, updatedAt: saved.value?.updatedAt ?? null })
    else
      deletePageDraft(address)
  }

  function keepNow(): void {
    if (timer !== undefined)
      keep()
  }

  // Visitors have nowhere to save it.
  if ($i) {
    watch(settings, (now, before) => {
      // What has just been opened isn't a change.
      if (now !== before)
        return
      clearTimeout(timer)
      timer = setTimeout(keep, pauseBeforeKeeping)
    }, { deep: true })
  }
  window.addEventListener('pagehide', keepNow)
  onBeforeUnmount(() => {
    window.removeEventListener('pagehide', keepNow)
    keepNow()
  })

  const isSavedElsewhere = () => ask().then(page => page?.updatedAt !== saved.value?.updatedAt, () => false)

  // The page cache may build it while nobody looks.
  let wasLeft = !usePageShown().value
  onDeactivated(() => {
    keepNow()
    wasLeft = true
  })
  onActivated(async () => {
    if (wasLeft && !isBusy && (!isChanged() || await isSavedElsewhere()))
      beginAnew()
  })

  async function whileBusy<T>(request: () => Promise<T>): Promise<T> {
    isBusy = true
    try {
      return await request()
    }
    finally {
      isBusy = false
    }
  }

  async function save(): Promise<void> {
    const pageId = saved.value!.id
    const sentText = JSON.stringify(settings.value)
    const sent = trimmed(JSON.parse(sentText))
    await apiRequest('pages/update', { pageId, ...sent })
    savedText = sentText
    isDraft.value = false
    saved.value = { ...saved.value!, ...sent }
    // What was typed meanwhile has been made to this state.
    const updatedAt = await apiRequest('pages/show', { pageId }).then(page => page.updatedAt, () => '')
    saved.value = { ...saved.value, updatedAt }
    if ($i)
      keep()
    tellChange('pages')
  }

  async function create(change = (settings: PageSettings) => settings): Promise<string> {
    const sentText = JSON.stringify(settings.value)
    const before: PageSettings = JSON.parse(sentText)
    const sent = change(trimmed(before))
    const { id, updatedAt } = await apiRequest('pages/create', sent)
    // What was typed meanwhile goes along.
    if (JSON.stringify(settings.value) !== sentText) {
      const { title, name } = settings.value!
      writePageDraft(editorOf(id), {
        settings: { ...settings.value!, title: title === before.title ? sent.title : title, name: name === before.name ? sent.name : name },
        updatedAt,
      })
    }
    settings.value = undefined
    forget()
    tellChange('pages', { isNew: true })
    return `/pages/${editorOf(id)}`
  }

  async function remove(): Promise<void> {
    await apiRequest('pages/delete', { pageId: saved.value!.id })
    settings.value = undefined
    forget()
    tellChange('pages')
  }

  load()

  return {
    saved,
    settings,
    hasFailed,
    isDraft,
    edition,
    load,
    discard,
    save: () => whileBusy(save),
    create: change => whileBusy(() => create(change)),
    remove: () => whileBusy(remove),
  }
}
