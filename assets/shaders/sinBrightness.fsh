// A selected thing that glows in a slow pulse.
precision mediump float;

uniform sampler2D picture;

varying lowp vec4 tint;
varying highp vec2 place;
varying mediump float brightness;

void main()
{
    vec4 shown = tint * texture2D(picture, place);
    gl_FragColor = vec4(min(shown.rgb * brightness, vec3(shown.a)), shown.a);
}
