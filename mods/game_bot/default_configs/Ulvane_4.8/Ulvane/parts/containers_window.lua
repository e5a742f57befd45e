-- The window of Containers.lua: the list of named containers, and what belongs into each.

local Forms = Ulvane.Forms

local SWITCHES = {"purse", "sort", "forceOpen", "lootBag"}

local function createRow(entry, list)
  local row = UI.createWidget("BackpackName", list)
  local ui = Forms.parts(row)
  local function explain()
    ui.enabled:setTooltip(entry.enabled and "Disable" or "Enable")
    ui.state:setTooltip(entry.min and "Open Minimised" or "Do not minimise")
  end
  row:setText(entry.value)
  Forms.bindCheck(ui.enabled, entry, "enabled", explain)
  Forms.bindSwitch(ui.state, entry, "min", explain)
  Forms.bindSwitch(ui.openNext, entry, "openNext")
  explain()
  return row
end

local function keepHeight(window, config)
  window:setHeight(math.max(config.height, window.resizeBorder:getMinimum()))
  window.onGeometryChange = function(_, rect, before)
    if before.height == 0 or rect.height == before.height then return end
    config.height = rect.height
    -- While it is centred it would grow at both ends.
    if window:isShown() then window:removeAnchors() end
  end
end

-- `changed` is called when there may be something new to sort or to open.
function Ulvane.createContainersWindow(config, changed)
  local window = Forms.window("ContListsWindow")
  local ui = Forms.parts(window)
  local edited -- the entry whose items are shown

  keepHeight(window, config)
  for _, key in ipairs(SWITCHES) do Forms.bindCheck(ui[key], config, key, changed) end

  UI.Container(function(_, items)
    if edited then edited.items = items end
    changed()
  end, true, nil, ui.sortList)

  local function edit(entry)
    edited, entry.items = entry, entry.items or {}
    ui.containerId:setItemId(entry.item)
    ui.containerName:setText(entry.value)
    ui.sortList:setItems(entry.items)
  end

  -- Another container begins a new entry, with items of its own.
  ui.containerId.onItemChange = function()
    local id = ui.containerId:getItemId()
    if not edited or id == edited.item or not Ulvane.isItemId(id) then return end
    edited = nil
    ui.sortList:setItems({})
  end

  local function refresh()
    ui.entryList:destroyChildren()
    for _, entry in ipairs(config.list) do
      local row = createRow(entry, ui.entryList)
      row.remove.onClick = function() Forms.removeRow(row, config.list) end
      row.onClick = function() edit(entry) end
      row.onFocusChange = function(_, isFocused)
        if isFocused then edit(entry) end
      end
    end
  end

  ui.addItem.onClick = function()
    local id, name = ui.containerId:getItemId(), ui.containerName:getText()
    local isRefused = not Ulvane.isItemId(id) or name == ""
    ui.containerId:setOn(isRefused)
    ui.containerName:setOn(isRefused)
    if isRefused then return end
    local place = findItemsInArray(config.list, id) or #config.list + 1
    config.list[place] = config.list[place] or
                         {item = id, enabled = true, min = false, items = edited and {} or ui.sortList:getItems()}
    config.list[place].value = name
    refresh()
    ui.entryList:getChildren()[place]:focus()
    ui.containerId:setItemId(0)
    ui.containerName:setText("")
    changed()
  end

  refresh()
  return window
end
