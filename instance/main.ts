import process from 'node:process'
import { startInstance } from './index'

const port = Number(process.env.PORT ?? 3000)
const instance = await startInstance({ port })
instance.addUser({ username: 'amy', password: 'amy' })
console.log(`${instance.url} amy amy`)
