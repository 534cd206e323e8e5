import type { DriveFile, DriveFolder } from '@/core/api/records/drive'

type DragDataType = 'ov_drive_file' | 'ov_drive_folder'

function drag(event: DragEvent, type: DragDataType, record: DriveFile | DriveFolder) {
  event.dataTransfer!.effectAllowed = 'move'
  event.dataTransfer!.setData(type, JSON.stringify(record))
}

export const dragDriveFile = (event: DragEvent, file: DriveFile) => drag(event, 'ov_drive_file', file)
export const dragDriveFolder = (event: DragEvent, folder: DriveFolder) => drag(event, 'ov_drive_folder', folder)

/** What a drop does to its source, of what that allows. Files from outside are often only to be copied. */
export function dropEffectOf({ effectAllowed }: DataTransfer): DataTransfer['dropEffect'] {
  if (/^(?:all|uninitialized|copy)/.test(effectAllowed))
    return 'copy'
  return /move$/i.test(effectAllowed) ? 'move' : 'none'
}

/** The dragged record, if it is one: the data may come from a page of somebody else. */
function read(data: DataTransfer, type: DragDataType, texts: string[]): Record<string, unknown> | undefined {
  try {
    const record = JSON.parse(data.getData(type))
    if (record && texts.every(name => typeof record[name] === 'string'))
      return record
  }
  catch {}
}

export function draggedDriveFile(data: DataTransfer) {
  return read(data, 'ov_drive_file', ['id', 'name', 'type', 'url']) as DriveFile | undefined
}

export function draggedDriveFolder(data: DataTransfer) {
  return read(data, 'ov_drive_folder', ['id', 'name']) as DriveFolder | undefined
}
