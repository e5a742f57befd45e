-- The client starts, says so, and shows something.
assert(drive.waitFor(function() return table.contains(drive.log(), "Startup done :]") end, 3000))
drive.shot("start.png")
