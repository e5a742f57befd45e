-- Numbers that scripts share with the engine.

local engine = ...

local families = {
  Os = {Unknown = 0, Windows = 1, Linux = 2, MacOS = 3, Android = 4, iOS = 5},
  Device = {Unknown = 0, Desktop = 1, Mobile = 2, Console = 3},
  Anchor = {None = 0, Top = 1, Bottom = 2, Left = 3, Right = 4, VerticalCenter = 5, HorizontalCenter = 6},
  Log = {Fine = 0, Debug = 1, Info = 2, Warning = 3, Error = 4, Fatal = 5},
  AutoFocus = {None = 0, First = 1, Last = 2},
  Mouse = {NoButton = 0, LeftButton = 1, RightButton = 2, MidButton = 3,
           NoWheel = 0, WheelUp = 1, WheelDown = 2,
           FocusReason = 0},
  Keyboard = {FocusReason = 1,
              NoModifier = 0, CtrlModifier = 1, AltModifier = 2, CtrlAltModifier = 3, ShiftModifier = 4,
              CtrlShiftModifier = 5, AltShiftModifier = 6, CtrlAltShiftModifier = 7, MetaModifier = 8,
              PrimaryModifier = 16},
  Active = {FocusReason = 2},
  Other = {FocusReason = 3},
  -- A horizontal and a vertical part, added.
  Align = {None = 0, Left = 1, Right = 2, Top = 4, Bottom = 8, HorizontalCenter = 16, VerticalCenter = 32,
           TopLeft = 5, TopRight = 6, BottomLeft = 9, BottomRight = 10,
           LeftCenter = 33, RightCenter = 34, TopCenter = 20, BottomCenter = 24, Center = 48},
}

for family, members in pairs(families) do
  for name, number in pairs(members) do _G[family .. name] = number end
end

-- What a typed value on the wire says it is, before its bytes.
NetworkMessageTypes = {Boolean = 1, U8 = 2, U16 = 3, U32 = 4, U64 = 5, NumberString = 6, String = 7, Table = 8}

-- The keys as KeyEscape, KeyA ..., and what people call them.
KeyUnknown, FirstKey, LastKey = 0, engine.firstKey, engine.lastKey
KeyCodeDescs = {}
for code = FirstKey, LastKey do
  local constant = engine.keyConstant(code)
  if constant ~= "" then
    _G["Key" .. constant] = code
    KeyCodeDescs[code] = engine.keyName(code)
  end
end
