// What every program is given: corners in points of the screen, their colour (multiplied by its alpha, as
// pictures are) and where they lie in the picture, 0 to 1.
attribute vec2 position;
attribute vec4 colour;
attribute vec2 coordinate;

uniform mat4 projection;

varying lowp vec4 tint;
varying highp vec2 place;

void main()
{
    gl_Position = projection * vec4(position, 0.0, 1.0);
    tint = colour;
    place = coordinate;
}
