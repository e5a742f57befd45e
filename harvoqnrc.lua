-- The player's own script: it runs once, when everything is loaded.
print("Startup done :]")
