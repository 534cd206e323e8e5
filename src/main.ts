console.info(`Pruffo v${__CLIENT_VERSION__}`)
