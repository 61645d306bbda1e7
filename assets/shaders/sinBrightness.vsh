// The brightness rises and falls once in 1.2 seconds, from the picture's own to half as much again.
attribute vec2 position;
attribute vec4 colour;
attribute vec2 coordinate;

uniform mat4 projection;
uniform float time; // seconds

varying lowp vec4 tint;
varying highp vec2 place;
varying mediump float brightness;

void main()
{
    gl_Position = projection * vec4(position, 0.0, 1.0);
    tint = colour;
    place = coordinate;
    brightness = 1.25 - 0.25 * cos(time * 6.2831853 / 1.2);
}
