-- A record of the distribution reaches scripts as a copy. Put back, it is a table whose fields they can change.
Services.clientAssets = Services.clientAssets
