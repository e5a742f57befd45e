-- Keeps objects that are slow to build, widgets above all, for their next use.

ObjectPool = {}
ObjectPool.__index = ObjectPool

-- create() builds an object when none waits; reset(object) makes a released one ready for the next.
function ObjectPool.new(create, reset)
  return setmetatable({create = create, reset = reset, pool = {}}, ObjectPool)
end

function ObjectPool:get()
  return table.remove(self.pool) or self.create()
end

function ObjectPool:release(object)
  if self.reset then self.reset(object) end
  table.insert(self.pool, object)
end

-- Forgets the released objects; it does not destroy them.
function ObjectPool:clear()
  self.pool = {}
end
