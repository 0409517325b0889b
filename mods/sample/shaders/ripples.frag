// The line below brings the picture and its coordinates, from 0 to 1.
#pragma header

uniform float time;
uniform float strength;

void main() {
	vec2 place = openfl_TextureCoordv;
	place.x += sin(place.y * 30.0 + time * 3.0) * strength;
	gl_FragColor = flixel_texture2D(bitmap, place);
}
