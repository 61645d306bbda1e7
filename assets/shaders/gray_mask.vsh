// The mask lies over the whole picture, wherever that stands in its sheet.
attribute vec2 position;
attribute vec4 colour;
attribute vec2 coordinate;
attribute vec2 secondCoordinate;

uniform mat4 projection;

varying lowp vec4 tint;
varying highp vec2 place;
varying highp vec2 maskPlace;

void main()
{
    gl_Position = projection * vec4(position, 0.0, 1.0);
    tint = colour;
    place = coordinate;
    maskPlace = secondCoordinate;
}
