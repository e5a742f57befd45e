-- Every widget of the library, on pages of one window: used with mouse and keys, and pictured at both scales.

drive.pause(400)  -- the options have set the scale by then
for _, window in ipairs(rootWidget:getChildren()) do window:hide() end

local shown
local function page(layout)
  if shown then shown:destroy() end
  shown = assert(g_widgets.loadLayoutText(layout, rootWidget), g_widgets.failure())
  drive.pause(50)
  return shown
end

local function find(id) return shown:descendantById(id) or error("there is no widget " .. id, 2) end

-- At both scales that pictures are made for.
local function see(name)
  drive.shot("gallery-" .. name .. ".png")
  g_window.resize({width = 2040, height = 1288})
  g_window.scale = 2
  drive.pause(100)
  drive.shot("gallery-" .. name .. "@2x.png")
  g_window.scale = 1
  g_window.resize({width = 1020, height = 644})
  drive.pause(50)
end

-- Controls

page [[
Shelf < UIWidget
  anchors.left: parent.left
  anchors.right: parent.right
  anchors.top: prev.bottom
  height: 22
  margin-top: 10
  layout:
    type: horizontalBox
    spacing: 10

MainWindow
  id: gallery
  size: 700 560
  position: 40 30
  text: Controls

  UIWidget
    id: first
    height: 0
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: parent.top

  Shelf
    Button
      id: plain
      text: Button
    Button
      id: buttonOn
      text: On
      on: true
    Button
      id: buttonDisabled
      text: Disabled
      enabled: false
    GoldButton
      id: gold
      text: Gold
    GoldButton
      text: Disabled
      enabled: false
    BlueButton
      id: blue
      text: Blue

  Shelf
    QtButton
      id: qt
      text: Ok
    IconButton
      id: icon
      icon-source: /images/topbuttons/minimap
    IconButton
      enabled: false
      icon-source: /images/topbuttons/minimap
    MainToggleButton
      id: toggle
    MainToggleButton
      on: true
    MainToggleButton
      enabled: false
    largeToggleButton
      text: Store
    largeToggleButton
      text: Store
      on: true
    largeToggleButton
      text: Store
      enabled: false

  Shelf
    CheckBox
      id: check
      width: 90
      text: Check box
    CheckBox
      width: 80
      text: Checked
      checked: true
    CheckBox
      width: 80
      text: Disabled
      enabled: false
    CheckBox
      width: 80
      text: Disabled
      checked: true
      enabled: false
    RadioButton
      width: 80
      text: Radio
    RadioButton
      width: 80
      text: Radio
      checked: true
    RadioButton
      width: 80
      text: Radio
      checked: true
      enabled: false

  Shelf
    TextEdit
      id: edit
      text: Text edit
    TextEdit
      text: Disabled
      enabled: false
    PasswordTextEdit
      text: secret
    SpinBox
      id: spin
      minimum: 0
      maximum: 250
      value: 42
    SpinBox
      maximum: 1
      value: 1
      enabled: false
    ComboBox
      id: combo
      options: [Left panel, Right panel, Floating]

  Shelf
    height: 80
    MultilineTextEdit
      id: lines
      width: 240
      vertical-scrollbar: linesBar
      text: |
        The road to the old mill leads over the bridge.
        Do not cross it at night: the miller's dog is no friend of strangers, and the water is cold.
        A lamp stands in the window when it is safe.
        If it does not, wait at the well.
    VerticalScrollBar
      id: linesBar
    UIWidget
      width: 150
      layout:
        type: verticalBox
        spacing: 4
      Label
        text: Label with a Text: qgjp
      DimLabel
        text: Dim label
      BoldLabel
        text: Bold label
      SmallLabel
        text: Small label
    TitleLabel
      text: Title
    InformationIcon
      id: information
      tooltip: An information icon tells more.
    InformationIcon

  HorizontalSeparator
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.top: prev.bottom
    margin-top: 10

  Shelf
    HorizontalScrollBar
      id: scale
      width: 200
      minimum: 0
      maximum: 100
      value: 35
      show-value: true
      symbol: %
    HorizontalScrollBar
      id: numbers
      width: 200
      minimum: 1
      maximum: 7
      value: 3
    ProgressBar
      width: 100
      percent: 40
      text: 40 %
    ImageProgressBar
      width: 60
      percent: 70
    InvertedImageProgressBar
      width: 60
      percent: 70

  Shelf
    StatsBar
      id: health
      width: 200
      statsbar-type: health
    StatsBar
      id: mana
      width: 200
      statsbar-type: mana
      statsbar-grade: 4
      statsbar-gradecolor: #85714f
    StatsBar
      id: skill
      width: 200
      statsbar-type: skill
      statsbar-grade: 3
      statsbar-gradecolor: #85714f

  Shelf
    height: 66
    VerticalStatsBar
      id: tall
    VerticalSeparator
    CardPanel
      width: 120
      Label
        anchors.top: parent.top
        anchors.left: parent.left
        text: Card
    Panel
      width: 120
      Label
        anchors.top: parent.top
        anchors.left: parent.left
        text: Panel
    Item
      id: item
    Creature
      id: creature
]]
find("health"):setValue(640, 1000)
find("mana"):setValue(120, 480)
find("skill"):setValue(77, 100)
find("tall"):setValue(60, 100)
see("controls")

-- Under the mouse, and pressed; let go of elsewhere, nothing happens.
local clicks = 0
for _, id in ipairs({"gold", "qt", "icon", "toggle", "check", "scale"}) do
  local control = id == "scale" and find("scale"):childById("sliderButton") or find(id)
  connect(control, {onClick = function() clicks = clicks + 1 end})
  drive.move(control)
  drive.shot("gallery-" .. id .. "-hover.png")
  drive.holdMouse(control, true)
  drive.shot("gallery-" .. id .. "-pressed.png")
  drive.holdMouse({x = 900, y = 620}, false)
end
assert(clicks == 0 and not find("check"):isChecked())

drive.click(find("check"))
assert(find("check"):isChecked())

drive.click(find("combo"))
drive.shot("gallery-combo.png")
local place = find("combo"):getRect()
drive.click({x = place.x + 20, y = place.y + place.height + 34})
assert(find("combo"):getText() == "Right panel")
drive.wheel(find("combo"), "down")
assert(find("combo"):getText() == "Floating")

drive.click(find("spin"))
drive.write("7")
assert(find("spin"):getValue() == 7, "the first digit replaces the number")
drive.holdMouse(find("spin"):childById("up"), true)
drive.pause(450)
drive.holdMouse(find("spin"):childById("up"), false)
assert(find("spin"):getValue() > 9, "a held button goes on")

local slider = find("scale"):childById("sliderButton")
drive.drag(slider, {x = slider:getRect().x + 200, y = slider:getRect().y})
assert(find("scale"):getValue() == 100)

drive.wheel(find("lines"), "down")
assert(find("lines"):getTextScrollOffset().y > 0)

place = find("edit"):getRect()
drive.drag({x = place.x + 4, y = place.y + 10}, {x = place.x + 100, y = place.y + 10})
drive.shot("gallery-selection.png")
drive.write("Bo")
assert(find("edit"):getText() == "Bo")
assert(shown:getX() == 40, "no control moves its window")

drive.move(find("information"))
drive.pause(150)
drive.shot("gallery-tooltip.png")

-- Lists

page [[
MainWindow
  id: gallery
  size: 940 590
  position: 40 26
  text: Lists

  ListPanel
    id: list
    size: 160 200
    anchors.left: parent.left
    anchors.top: parent.top
    vertical-scrollbar: listBar
  VerticalScrollBar
    id: listBar
    anchors.left: list.right
    anchors.top: list.top
    anchors.bottom: list.bottom

  Table
    id: table
    size: 330 200
    anchors.left: listBar.right
    anchors.top: parent.top
    margin-left: 14
    table-data: rows
    TableHeaderRow
      id: header
      TableHeaderColumn
        width: 150
        text: Name
      TableHeaderColumn
        width: 80
        text: Level
      TableHeaderColumn
        width: 100
        text: Vocation
  TableData
    id: rows
    width: 330
    anchors.left: table.left
    anchors.bottom: table.bottom
    vertical-scrollbar: rowsBar
  VerticalScrollBar
    id: rowsBar
    anchors.left: rows.right
    anchors.top: rows.top
    anchors.bottom: rows.bottom

  Panel
    id: navigation
    size: 190 330
    anchors.left: rowsBar.right
    anchors.top: parent.top
    margin-left: 14
  Panel
    id: pages
    anchors.left: navigation.right
    anchors.right: parent.right
    anchors.top: navigation.top
    anchors.bottom: navigation.bottom
    margin-left: 6
    WrappedLabel
      id: news
      anchors.left: parent.left
      anchors.right: parent.right
      anchors.top: parent.top
      text: The bridge is open again.

  TabBar
    id: tabs
    width: 300
    anchors.left: parent.left
    anchors.top: list.bottom
    margin-top: 14
  Panel
    id: tabContent
    height: 50
    anchors.left: tabs.left
    anchors.right: tabs.right
    anchors.top: tabs.bottom

  IconButton
    id: previous
    anchors.left: parent.left
    anchors.top: tabContent.bottom
    margin-top: 14
    text: <
  MoveableTabBar
    id: channels
    width: 440
    anchors.left: previous.right
    anchors.top: previous.top
    margin-left: 4
  IconButton
    id: next
    anchors.left: channels.right
    anchors.top: previous.top
    margin-left: 4
    text: >
  Panel
    id: channelContent
    height: 50
    anchors.left: channels.left
    anchors.right: channels.right
    anchors.top: channels.bottom

  UIImageView
    id: picture
    size: 180 130
    anchors.left: parent.left
    anchors.bottom: parent.bottom
  CalendarCell
    id: today
    anchors.left: picture.right
    anchors.bottom: parent.bottom
    margin-left: 14
    week-name: Monday
    dayOfTheWeek: 14
  CalendarCell
    anchors.left: today.right
    anchors.bottom: parent.bottom
    margin-left: 2
    enabled: false
]]
for i = 1, 40 do g_widgets.createWidget("ListLabel", find("list")):setText("Row " .. i) end
local people = {{"Ann", 120, "Knight"}, {"Bo", 8, "Druid"}, {"Cid", 77, "Paladin"}, {"Dora", 250, "Sorcerer"},
                {"Ed", 9, "Monk"}, {"Fay", 41, "Druid"}, {"Gil", 300, "Knight"}, {"Hal", 18, "Paladin"},
                {"Ida", 61, "Monk"}, {"Jon", 33, "Knight"}}
local rows = find("table")
for _, person in ipairs(people) do
  rows:addRow({{text = person[1]}, {text = tostring(person[2]), sortvalue = person[2]}, {text = person[3]}})
end
local tree = g_widgets.createWidget("UITreeView")
tree:setup(find("navigation"), find("pages"))
tree:createFromArray({{text = "News", icon = "/images/topbuttons/minimap", content = "news"},
                      {text = "Guides", icon = "/images/topbuttons/terminal",
                       subCategories = {{text = "First steps", content = "news", open = "news"}, {text = "Trade"}}},
                      {text = "Events", icon = "/images/topbuttons/audio"}})
local tabs = find("tabs")
tabs:setContentWidget(find("tabContent"))
for _, name in ipairs({"Main", "Cave", "Tools"}) do tabs:addTab(name) end
local channels = find("channels")
channels:setContentWidget(find("channelContent"))
channels:setNavigation(find("previous"), find("next"))
for _, name in ipairs({"Local Chat", "Server Log", "Loot", "A very long channel name", "Trade", "Help"}) do
  channels:addTab(name)
end
find("picture"):setImage("/client_background/images/background")
find("today"):addScheduleEvent({name = "Harvest", description = "All farms", active = "#3d6b4a", season = true}, true)
find("today"):addScheduleEvent({name = "Fair of the north", description = "A market", active = "#6b4a3d", firstDay = true}, true)
see("lists")

-- A row of a list, by what it shows; clicked where it stands now.
local function row(of, text)
  for _, widget in ipairs(of:descendants()) do
    if widget:getText() == text then return widget end
  end
  error("there is no row " .. text, 2)
end

for _ = 1, 5 do drive.wheel(find("list"), "down") end
drive.click(row(find("list"), "Row 14"))
assert(find("list").focusedChild:getText() == "Row 14")

local heads = find("header"):getChildren()
drive.click(heads[2])
assert(rows:getRows()[1]:getChildren()[1]:getText() == "Bo", "numbers sort as numbers")
drive.click(heads[2])
assert(rows:getRows()[1]:getChildren()[1]:getText() == "Gil", "the second click turns it round")
drive.click(row(find("rows"), "Dora"))
assert(rows:getSelectedRow():getChildren()[1]:getText() == "Dora")

drive.click(row(tree, "News"))
assert(find("news"):isVisible())
drive.click(row(tree, "Guides"))

drive.click(row(tabs, "Cave"))
assert(tabs:getCurrentTab():getText() == "Cave")
drive.click(find("next"))
local log = row(channels, "Server Log")
assert(channels:getCurrentTab() == log)
local place = log:getRect()
drive.drag(log, {x = place.x + 170, y = place.y + 8})
assert(channels:getTabs()[3] == log, "a tab goes where it is dragged")
channels:blinkTab(channels:getTab("Help"))

place = find("picture"):getRect()
for _ = 1, 5 do drive.wheel(find("picture"), "up") end
drive.drag(find("picture"), {x = place.x + 20, y = place.y + 20})
assert(find("picture"):getZoom() > find("picture"):getDefaultZoom())
assert(shown:getX() == 40)
drive.shot("gallery-lists-used.png")

-- Windows

page [[
UIWidget
  anchors.fill: parent
  background-color: #3a4a3a

  UIMiniWindowContainer
    id: column
    width: 176
    anchors.top: parent.top
    anchors.bottom: parent.bottom
    anchors.right: parent.right
    layout:
      type: verticalBox
]]
for _, name in ipairs({"Battle List", "Skills", "Unjustified Points"}) do
  local window = g_widgets.loadLayoutText([[
MiniWindow
  height: 140
  ContentsPanel
    layout: verticalBox
]], find("column"))
  window:setId(name)
  window:childById("miniwindowTitle"):setText(name)
  window:setup()
  for i = 1, 12 do g_widgets.createWidget("ListLabel", window:childById("contentsPanel")):setText("Row " .. i) end
end
find("Battle List"):minimize()
find("Skills"):lock()
displayInfoBox("For Your Information", "The server will be saved in five minutes. Please find a safe place.")
see("windows")
drive.press("Enter")
assert(rootWidget:lastChild() == shown, "Enter closes a box")

local menu = g_widgets.createWidget("PopupMenu")
menu:addOption("Look", function() end, "Shift+Click")
menu:addOption("Use with ...", function() end)
menu:addOption("Trade", function() end, "", true)
menu:addSeparator()
menu:addText("Backpack")
menu:addCheckBox("Sort by name", true, function() end)
menu:display({x = 200, y = 100})
drive.move({x = 220, y = 130})
drive.shot("gallery-menu.png")
drive.press("Escape")

local long = g_widgets.createWidget("PopupMenu")
for i = 1, 40 do long:addOption("Option " .. i, function() end) end
long:display({x = 700, y = 500})
drive.wheel({x = 720, y = 300}, "down")
drive.shot("gallery-long-menu.png")
drive.press("Escape")

displayNumberInputBox("Withdraw", "How much gold?", function() end, nil, 0, 5000000, 250)
drive.shot("gallery-number.png")
drive.press("Escape")
displayGeneralBox("Sell", "Do you really want to sell all 214 items in your backpack? Nobody will give them back to you, "
                  .. "and the merchant pays half of what they are worth.",
                  {{text = "No"}, {text = "Yes"}, {text = "Only the potions"}})
drive.shot("gallery-question.png")
rootWidget:lastChild():destroy()
displayGeneralSHOPBox("Buy", "Do you want to buy 10 potions?", "They wait for you in your inbox.",
                      {{text = "Buy"}, {text = "Cancel"}})
drive.move(rootWidget:lastChild():childById("holder"):firstChild())
drive.shot("gallery-shop.png")
rootWidget:lastChild():destroy()
g_tooltip.displaySpecial({{header = "Harvest", info = "All farms sell their apples at half the price."},
                          {header = "", info = "Until Sunday"}})
drive.pause(150)
drive.shot("gallery-special-tooltip.png")
g_tooltip.hideSpecial()

for _, line in ipairs(drive.log()) do assert(not line:find("no picture"), line) end
