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
        text: Card
    Panel
      width: 120
      Label
        text: Panel
    Item
      id: item
    Creature
      id: creature
]]
drive.find("health"):setValue(640, 1000)
drive.find("mana"):setValue(120, 480)
drive.find("skill"):setValue(77, 100)
drive.find("tall"):setValue(60, 100)
drive.shots("gallery-controls")
