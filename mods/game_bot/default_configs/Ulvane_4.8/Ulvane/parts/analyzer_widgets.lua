-- The rows of which the analyser's windows are made.

local Hunt = Ulvane.Hunt

local CELLS_IN_ROW, CELL_HEIGHT = 5, 35
local GRAPH_EVERY = 60000

-- A caption and a value.
function Hunt.addRow(page, caption, initial)
  local row = UI.DualLabel(caption, initial or "0", {height = 14, maxWidth = 120}, page)
  return row.right, row.left
end

-- A row that is kept up to date: `read` gives its text, and may give a colour too.
function Hunt.addFigure(page, caption, read, initial)
  local label = Hunt.addRow(page, caption, initial)
  table.insert(Hunt.refreshers, function()
    local text, color = read()
    label:setText(text)
    if color then label:setColor(color) end
  end)
  return label
end

function Hunt.addNumber(page, caption, read)
  return Hunt.addFigure(page, caption, function() return format_thousand(read()) end)
end

function Hunt.addTitle(page, text, color)
  local title = UI.createWidget("AnalyzerTitle", page)
  title:setText(text)
  if color then title:setColor(color) end
end

-- Graphs

local graphs = {}

-- Below a separator. It gets a point of `read` each minute.
function Hunt.addGraph(page, title, read)
  UI.Separator(page)
  local graph = UI.createWidget("AnalyzerGraph", page)
  local line = graph:addLine()
  local function restart()
    graph:clear()
    graph:addValue(line, 0)
  end
  graph:setTitle(title)
  graph:setLineWidth(line, 1)
  graph:setLineColor(line, "#FF0000")
  restart()
  table.insert(Hunt.resetters, restart)
  table.insert(graphs, function() graph:addValue(line, read()) end)
end

macro(GRAPH_EVERY, function()
  for _, feed in ipairs(graphs) do feed() end
end)

-- Counts. Lists and grids have `put`, which changes one entry and leaves the others alone, and `clear`.

-- Lines such as "3x dragon", below a caption.
function Hunt.addList(page, caption)
  Hunt.addTitle(page, caption)
  local panel = UI.createWidget("AnalyzerListPanel", page)
  local list, lines, unused = {}, nil, nil

  function list.clear()
    panel:destroyChildren()
    lines, unused = {}, UI.createWidget("AnalyzerListLine", panel)
    unused:setText("None")
  end

  function list.put(key, text, count)
    if not lines[key] then lines[key], unused = unused or UI.createWidget("AnalyzerListLine", panel), nil end
    lines[key]:setText(count .. "x " .. text)
  end

  list.clear()
  return list
end

function getPanelHeight(panel) return math.ceil(panel.List:childCount() / CELLS_IN_ROW) * CELL_HEIGHT end

-- Items with their amounts, which `amounts` holds by item id.
function Hunt.addGrid(page)
  local panel = UI.createWidget("AnalyzerItemsPanel", page)
  local grid, cells = {amounts = {}}, {}

  function grid.clear()
    panel.List:destroyChildren()
    panel:setHeight(0)
    grid.amounts, cells = {}, {}
  end

  function grid.put(id, itemName, amount)
    if not cells[id] then
      cells[id] = UI.createWidget("AnalyzerLootItem", panel.List)
      cells[id]:setItemId(id)
      cells[id]:setItemCount(50)
      panel:setHeight(getPanelHeight(panel))
    end
    local price, count = Hunt.priceOf(itemName), cells[id]:childById("count")
    grid.amounts[id] = amount
    count:setText(Hunt.countText(amount))
    count:setColor(Hunt.colorOf(price * amount))
    cells[id]:setTooltip(("%dx %s%s (Value: %sgp, Sum: %sgp)"):format(amount, itemName, amount > 1 and "s" or "",
      format_thousand(price), format_thousand(price * amount)))
  end

  return grid
end

-- Messages over the map

local hiders = {} -- by label

function Hunt.mapLabel(id) return modules.game_textmessage.messagesPanel:descendantById(id) end

-- Shows coloured text until its time is up, or another message takes its place.
function Hunt.showOverMap(label, segments, lasts)
  label:setColoredText(segments)
  label:show()
  local shown = label:getText()
  local function hide()
    if hiders[label] == hide and label:getText() == shown then label:hide() end
  end
  hiders[label] = hide
  schedule(lasts, hide)
end

onSetEnd(function()
  for _, hide in pairs(hiders) do hide() end
end)
