-- Reading what clients send, on top of the server's own JSON reader and writer.

--- The table that a text holds; nil for a text that is no JSON, or holds anything else.
function json.decodeTable(text)
  local isJson, value = pcall(json.decode, text)
  if isJson and type(value) == "table" then return value end
end
