# The optimised game starts and shows a picture.
wait 1
stats
