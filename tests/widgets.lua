-- The widget library as scripts use it: its classes, and the arguments and results of their operations.
drive.openLogin()
drive.find("enterGame"):hide()
local desk = g_widgets.loadLayoutText("MainWindow\n  size: 600 400\n  anchors.centerIn: parent\n", rootWidget)
local function make(style) return assert(g_widgets.createWidget(style, desk), g_widgets.failure()) end
local cases = {}

function cases.aStyleNamesAClassOfAScript()
  UICounter = extends(UIButton, "UICounter")
  function UICounter.create()
    local counter = UICounter.internalCreate()
    counter:setSize({width = 40, height = 20})
    counter.count = 0
    return counter
  end
  function UICounter:onStyleApply(_, attributes) self.by = tonumber(attributes["count-by"]) or self.by end
  function UICounter:onClick() self.count = self.count + self.by end
  function UICounter:setText(text) UIWidget.setText(self, "<" .. text .. ">") end
  g_widgets.importStyle("Counter < UICounter\n  width: 70\n  count-by: 5\n  anchors.centerIn: parent\n")
  local counter = make("Counter")
  counter:setText("a")
  drive.click(counter)
  assert(counter.count == 5 and counter:getText() == "<a>" and counter:getClassName() == "UICounter")
  assert(counter:getWidth() == 70 and counter:getHeight() == 20 and not counter:isFocusable())
  assert(UIButton.create():getClassName() == UIButton.getClassName())
end

function cases.aHandlerTakenBackLeavesTheWidgetsOwn()
  local edit = make("TextEdit")
  edit:setText("ab")
  edit:focus()
  edit.onKeyPress = function() return true end
  drive.press("Delete")
  assert(edit:getText() == "ab")
  edit.onKeyPress = nil
  drive.press("Delete")
  assert(edit:getText() == "b")
end

function cases.absentValues()
  local combo, spin = make("ComboBox"), make("SpinBox")
  combo:addOption("one")
  combo:setCurrentOption(nil)
  combo:setOption(nil)
  combo:removeOption(nil)
  assert(combo:getCurrentOption().text == "one" and not combo:isOption(nil))
  spin:setMaximum(10)
  spin:setValue(5)
  spin:setValue(nil)
  spin:up()
  assert(spin:getValue() == 1)
end

function cases.tableCells()
  local list = make("Table")
  list:setTableData(make("TableData"))
  local row = list:addRow({{text = 10}, {coloredText = {text = "a [color=#ff0000]b[/color]", color = "#00ff00"}},
                           {style = "ComboBox", comboBox = {{"One", 1}, {"Two", 2}}}})
  assert(list.columns[1][2]:getText() == "a b" and list.columns[1][3]:getCurrentOption().data == 1)
  list:addRow({{text = 9}})
  list:setSorting(1)
  list:sort()
  assert(row.rowId == 2)
  list.sortType = TABLE_SORTING_DESC
  list:sort()
  assert(row.rowId == 1)
end

function cases.zoomAboutAPoint()
  local view = make("UIImageView")
  view:setSize({width = 200, height = 200})
  view:setImage("/images/ui/button")
  local zoom, x, y = view.zoom, view:getImagePosition(90, 60)
  view:zoomIn(90, 60)
  local laterX, laterY = view:getImagePosition(90, 60)
  assert(view.zoom > zoom and math.abs(laterX - x) < 1 and math.abs(laterY - y) < 1)
end

function cases.treeChains()
  local tree, heard = UITreeView.create(), nil
  tree:setup(desk):setMargin(2):setCategorySpacing(4):setAutoSelectFirstSubCategory(true):createFromArray({
    {text = "News", flag = {kind = 1}},
    {text = "Guides", flag = {kind = 2}, subCategories = {{text = "Boats", flags = {kind = 2}}}},
  })
  local guides = tree.categories[2]
  guides.subCategories[1].callback = function() heard = true end
  tree:filterByFlag("kind", 2, true):applyFilters()
  assert(heard and guides.opened and not tree.categories[1]:isVisible() and tree:getMargin() == 2)
end

function cases.rightClickOnATab()
  local bar, heard = make("TabBar"), nil
  bar:fill()
  bar:addTab("First")
  local second = bar:addTab("Second")
  bar.onTabLeftClick = function(_, tab) heard = tab end
  drive.click(second, "right")
  assert(heard == second and bar:getCurrentTab() == bar.tabs[1])
  drive.click(second)
  assert(bar:getCurrentTab() == second)
end

function cases.anIconStandsBesideATabsText()
  local bar = make("TabBar")
  bar:fill()
  local plain, marked = bar:addTab("Hunt"), bar:addTab("Hunt", nil, "/images/topbuttons/minimap")
  assert(marked:getWidth() >= plain:getWidth() + 12)
end

function cases.anOptionOfAScrollingMenuHearsNothing()
  local menu, given = g_widgets.createWidget("PopupScrollMenu"), nil
  menu:addOption("Ann", function(...) given = select("#", ...) end)
  menu:setHeight(60)
  menu:display()
  drive.choose("Ann")
  assert(given == 0)
end

function cases.membersKeepTheirRadioGroup()
  local member = make("RadioButton")
  UIRadioGroup.create():addWidget(member)
  collectgarbage()
  drive.pause(0)
  member:click()
  assert(member:isChecked())
end

function cases.aFormHandsOverItsValues()
  local values
  local box = UIInputBox.create("Form", function(...) values = {...} end)
  box:addLineEdit("Name", "Ann")
  box:addCheckBox("Sure", true)
  box:addComboBox(nil, "a", "b")
  box:addSpinBox("Count", 1, 5, 9)
  box:display()
  drive.press("Enter")
  assert(values[1] == "Ann" and values[2] == true and values[3].text == "a" and values[4] == 5 and box:isDestroyed())
end

function cases.aSplitterAsksItsOwner()
  local splitter = make("Splitter")
  assert(splitter:canUpdateMargin(7) == 7)
  function splitter:canUpdateMargin(margin) return math.min(margin, 3) end
  assert(splitter:canUpdateMargin(7) == 3)
end

for _, case in pairs(cases) do
  desk:focus()
  case()
  desk:destroyChildren()
end
