# The game starts and shows its title.
wait 1
expect state == "states.TitleState"
shot /tmp/tempovia-title.png
stats
