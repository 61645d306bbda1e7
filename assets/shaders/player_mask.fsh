// Shows the picture where the mask is white. Clear and black parts of the mask hide it.
precision mediump float;

uniform sampler2D picture;
uniform sampler2D second; // the mask

varying lowp vec4 tint;
varying highp vec2 place;
varying highp vec2 maskPlace;

void main()
{
    gl_FragColor = tint * texture2D(picture, place) * texture2D(second, maskPlace).r;
}
