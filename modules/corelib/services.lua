-- The distribution's record reaches scripts as a copy. Assigning it back makes it a table that they can change.
Services.clientAssets = Services.clientAssets
