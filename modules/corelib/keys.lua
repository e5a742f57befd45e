-- Key combinations as the one text by which they are kept and compared: "Ctrl+Shift+F".

local engine = ...

local function orNothing(text) return text ~= "" and text or nil end

-- Of a key event.
function determineKeyComboDesc(code, modifiers) return orNothing(engine.keyComboOf(code, modifiers or 0)) end

-- Of a text as people write it; nothing when it names no key.
function retranslateKeyComboDesc(text)
  if text == nil then error("Unable to translate key combo ''", 2) end
  return orNothing(engine.canonicalKeyCombo(tostring(text)))
end

-- Of codes in their order.
function translateKeyCombo(codes)
  local names = {}
  for i, code in ipairs(codes or {}) do
    names[i] = orNothing(KeyCodeDescs[code] or "")
    if not names[i] then return nil end
  end
  return orNothing(table.concat(names, "+"))
end

-- By name or alias, whatever its letters' case.
function getKeyCode(name)
  local code = engine.keyNamed(name)
  return code ~= KeyUnknown and code or nil
end
