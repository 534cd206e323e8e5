import type { ItemList } from './itemList'
import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { computed, onBeforeUnmount, reactive, ref, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { showError } from '@/core/popups/dialogs'
import { appStream } from '@/core/stream/appStream'
import { useRuns } from '@/core/useRuns'
import { useCatchUp } from '@/ui/lists/useCatchUp'
import { moveFile, moveFolder } from './driveActions'
import { itemList, pageSize } from './itemList'

/** The contents of one folder at a time, kept in step with the server. */
export function useDriveFolder() {
  /** the folder that is shown or on its way; null is the root */
  const folderId = ref<string | null>(null)
  const folder = shallowRef<DriveFolder | null>(null)
  /** from the root down to the folder's parent */
  const hierarchy = shallowRef<DriveFolder[]>([])
  const folders = itemList<DriveFolder>()
  const files = itemList<DriveFile>()
  const fetching = ref(true)
  const failed = ref(false)
  /** one for each opening of a folder */
  const visits = useRuns()

  const askForFolders = (folderId: string | null, untilId?: string) => apiRequest('drive/folders', { folderId, untilId, limit: pageSize + 1 })
  const askForFiles = (folderId: string | null, untilId?: string) => apiRequest('drive/files', { folderId, untilId, limit: pageSize + 1 })

  const ask = (id: string | null) => Promise.all([
    id ? apiRequest('drive/folders/show', { folderId: id }) : null,
    askForFolders(id),
    askForFiles(id),
  ])

  async function open(id: string | null) {
    const isLate = visits.begin()
    folderId.value = id
    folders.clear()
    files.clear()
    failed.value = false
    fetching.value = true
    try {
      const [opened, firstFolders, firstFiles] = await ask(id)
      if (isLate())
        return
      showPath(opened)
      folders.addPage(firstFolders)
      files.addPage(firstFiles)
      fetching.value = false
    }
    catch (error) {
      if (isLate())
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
    const isLate = visits.join()
    const [foldersBefore, filesBefore] = [folders.items.value, files.items.value]
    const answers = await ask(folderId.value).catch(() => null)
    if (!answers || isLate())
      return
    // What the stream has told meanwhile is newer.
    if (folders.items.value !== foldersBefore || files.items.value !== filesBefore)
      return catchUp()
    const [opened, firstFolders, firstFiles] = answers
    showPath(opened)
    folders.renewFirstPage(firstFolders)
    files.renewFirstPage(firstFiles)
  }

  async function fetchMore<T extends DriveFile | DriveFolder>(list: ItemList<T>, ask: (folderId: string | null, untilId?: string) => Promise<T[]>) {
    if (fetching.value)
      return
    const isLate = visits.join()
    fetching.value = true
    try {
      const page = await ask(folderId.value, list.items.value.at(-1)?.id)
      if (!isLate())
        list.addPage(page)
    }
    catch (error) {
      if (!isLate())
        showError(error)
    }
    if (!isLate())
      fetching.value = false
  }

  /** Shows a record, or takes it away when it isn't in this folder (any more). */
  function put<T extends DriveFile | DriveFolder>(list: ItemList<T>, item: T, parentId: string | null | undefined) {
    if ((parentId ?? null) === folderId.value)
      list.put(item)
    else
      list.remove(item.id)
  }

  const putFile = (file: DriveFile) => put(files, file, file.folderId)
  const putFolder = (folder: DriveFolder) => put(folders, folder, folder.parentId)

  /** Out of sight until the server has answered: where it refuses, they are back in their place. */
  const moving = reactive(new Set<string>())

  async function take<T>(id: string, move: Promise<T | void>, show: (moved: T) => void) {
    moving.add(id)
    const moved = await move
    if (moved)
      show(moved)
    moving.delete(id)
  }

  const takeFile = (file: DriveFile, id = folderId.value) => take(file.id, moveFile(file, id), putFile)

  function takeFolder(taken: DriveFolder, id = folderId.value) {
    if (taken.id !== id)
      take(taken.id, moveFolder(taken, id), putFolder)
  }

  /** The open folder, or one that it stands in, has another name or place. */
  async function followPath() {
    const isLate = visits.join()
    const opened = await apiRequest('drive/folders/show', { folderId: folderId.value! }).catch(() => null)
    if (opened && !isLate())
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
  connection.on('fileDeleted', files.remove)
  connection.on('folderCreated', putFolder)
  connection.on('folderUpdated', (updated) => {
    putFolder(updated)
    if (folderId.value && [folder.value, ...hierarchy.value].some(step => step?.id === updated.id))
      followPath()
  })
  connection.on('folderDeleted', (id) => {
    folders.remove(id)
    if (id === folderId.value)
      open(folder.value?.parentId ?? null)
  })
  onBeforeUnmount(() => connection.dispose())

  return {
    folderId,
    folder,
    hierarchy,
    folders: computed(() => folders.items.value.filter(({ id }) => !moving.has(id))),
    files: computed(() => files.items.value.filter(({ id }) => !moving.has(id))),
    hasMoreFolders: folders.hasMore,
    hasMoreFiles: files.hasMore,
    fetching,
    failed,
    open,
    fetchMoreFolders: () => fetchMore(folders, askForFolders),
    fetchMoreFiles: () => fetchMore(files, askForFiles),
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
