import type { Ref } from 'vue'
import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { computed, onBeforeUnmount, reactive, ref, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { showError } from '@/core/popups/dialogs'
import { appStream } from '@/core/stream/appStream'
import { useCatchUp } from '@/ui/lists/useCatchUp'
import { moveFile, moveFolder } from './driveActions'

const pageSize = 30

const without = <T extends { id: string }>(list: T[], id: string) => list.filter(item => item.id !== id)

/** The contents of one folder at a time, kept in step with the server. */
export function useDriveFolder(fileType: () => string | undefined) {
  /** the folder that is shown or on its way; null is the root */
  const folderId = ref<string | null>(null)
  const folder = shallowRef<DriveFolder | null>(null)
  /** from the root down to the folder's parent */
  const hierarchy = shallowRef<DriveFolder[]>([])
  const folders = shallowRef<DriveFolder[]>([])
  const files = shallowRef<DriveFile[]>([])
  const hasMoreFolders = ref(false)
  const hasMoreFiles = ref(false)
  const fetching = ref(true)
  const failed = ref(false)
  // An answer that belongs to an earlier visit is dropped.
  let visit = 0

  const ask = (id: string | null) => Promise.all([
    id ? apiRequest('drive/folders/show', { folderId: id }) : null,
    apiRequest('drive/folders', { folderId: id, limit: pageSize + 1 }),
    apiRequest('drive/files', { folderId: id, type: fileType(), limit: pageSize + 1 }),
  ])

  async function open(id: string | null) {
    const thisVisit = ++visit
    folderId.value = id
    folders.value = []
    files.value = []
    hasMoreFolders.value = hasMoreFiles.value = failed.value = false
    fetching.value = true
    try {
      const [opened, firstFolders, firstFiles] = await ask(id)
      if (thisVisit !== visit)
        return
      showPath(opened)
      addPage(folders, hasMoreFolders, firstFolders)
      addPage(files, hasMoreFiles, firstFiles)
      fetching.value = false
    }
    catch (error) {
      if (thisVisit !== visit)
        return
      console.error('The folder could not be listed:', error)
      failed.value = true
      fetching.value = false
    }
  }

  /** Shows what the stream couldn't tell while it was away, and leaves older pages as they are. */
  async function catchUp() {
    if (fetching.value || failed.value)
      return
    const thisVisit = visit
    const answers = await ask(folderId.value).catch(() => null)
    if (!answers || thisVisit !== visit)
      return
    const [opened, firstFolders, firstFiles] = answers
    showPath(opened)
    renewFirstPage(folders, hasMoreFolders, firstFolders)
    renewFirstPage(files, hasMoreFiles, firstFiles)
  }

  function renewFirstPage<T extends DriveFile | DriveFolder>(list: Ref<T[]>, hasMore: Ref<boolean>, page: T[]) {
    const items = page.slice(0, pageSize)
    const end = page.length > pageSize ? list.value.findIndex(({ id }) => id === items.at(-1)?.id) : -1
    if (end < 0)
      hasMore.value = page.length > pageSize
    const older = end < 0 ? [] : list.value.slice(end + 1)
    list.value = [...items, ...older.filter(({ id }) => !items.some(item => item.id === id))]
  }

  async function fetchMore<T extends DriveFile | DriveFolder>(list: Ref<T[]>, hasMore: Ref<boolean>, ask: (untilId?: string) => Promise<T[]>) {
    if (fetching.value)
      return
    const thisVisit = visit
    fetching.value = true
    try {
      const page = await ask(list.value.at(-1)?.id)
      if (thisVisit === visit)
        addPage(list, hasMore, page)
    }
    catch (error) {
      if (thisVisit === visit)
        showError(error)
    }
    if (thisVisit === visit)
      fetching.value = false
  }

  const fetchMoreFolders = () => fetchMore(folders, hasMoreFolders, untilId =>
    apiRequest('drive/folders', { folderId: folderId.value, untilId, limit: pageSize + 1 }))
  const fetchMoreFiles = () => fetchMore(files, hasMoreFiles, untilId =>
    apiRequest('drive/files', { folderId: folderId.value, type: fileType(), untilId, limit: pageSize + 1 }))

  function addPage<T extends DriveFile | DriveFolder>(list: Ref<T[]>, hasMore: Ref<boolean>, page: T[]) {
    hasMore.value = page.length > pageSize
    const items = page.slice(0, pageSize)
    // What came by the stream meanwhile is there already.
    const shown = new Map(items.map(item => [item.id, item]))
    const updated = list.value.map((item) => {
      const newer = shown.get(item.id)
      shown.delete(item.id)
      return newer ?? item
    })
    list.value = [...updated, ...shown.values()]
  }

  /** Shows a record in its place, as the newest, or not at all when it isn't in this folder (any more). */
  function put<T extends DriveFile | DriveFolder>(list: Ref<T[]>, item: T, parentId: string | null | undefined) {
    if ((parentId ?? null) !== folderId.value)
      list.value = without(list.value, item.id)
    else if (list.value.some(({ id }) => id === item.id))
      list.value = list.value.map(shown => shown.id === item.id ? item : shown)
    else
      list.value = [item, ...list.value]
  }

  const putFile = (file: DriveFile) => put(files, file, file.folderId)
  const putFolder = (folder: DriveFolder) => put(folders, folder, folder.parentId)

  /** Out of sight until the server has answered: where it refuses, they are back in their place. */
  const moving = reactive(new Set<string>())

  async function takeFile(file: DriveFile, id = folderId.value) {
    moving.add(file.id)
    const moved = await moveFile(file, id)
    if (moved)
      putFile(moved)
    moving.delete(file.id)
  }

  async function takeFolder(taken: DriveFolder, id = folderId.value) {
    if (taken.id === id)
      return
    moving.add(taken.id)
    const moved = await moveFolder(taken, id)
    if (moved)
      putFolder(moved)
    moving.delete(taken.id)
  }

  /** The open folder, or one that it stands in, has another name or place. */
  async function followPath() {
    const thisVisit = visit
    const opened = await apiRequest('drive/folders/show', { folderId: folderId.value! }).catch(() => null)
    if (opened && thisVisit === visit)
      showPath(opened)
  }

  function showPath(opened: DriveFolder | null) {
    folder.value = opened
    hierarchy.value = ancestors(opened)
  }

  useCatchUp(() => ({ catchUp }))

  const connection = appStream.useChannel('drive')
  connection.on('fileCreated', putFile)
  connection.on('fileUpdated', putFile)
  connection.on('fileDeleted', id => files.value = without(files.value, id))
  connection.on('folderCreated', putFolder)
  connection.on('folderUpdated', (updated) => {
    putFolder(updated)
    if (folderId.value && [folder.value, ...hierarchy.value].some(step => step?.id === updated.id))
      followPath()
  })
  connection.on('folderDeleted', (id) => {
    folders.value = without(folders.value, id)
    if (id === folderId.value)
      open(folder.value?.parentId ?? null)
  })
  onBeforeUnmount(() => connection.dispose())

  return {
    folderId,
    folder,
    hierarchy,
    folders: computed(() => folders.value.filter(({ id }) => !moving.has(id))),
    files: computed(() => files.value.filter(({ id }) => !moving.has(id))),
    hasMoreFolders,
    hasMoreFiles,
    fetching,
    failed,
    open,
    fetchMoreFolders,
    fetchMoreFiles,
    putFile,
    putFolder,
    takeFile,
    takeFolder,
  }
}

function ancestors(folder: DriveFolder | null) {
  const chain: DriveFolder[] = []
  for (let parent = folder?.parent; parent; parent = parent.parent)
    chain.unshift(parent)
  return chain
}
