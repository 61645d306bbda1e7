// The masked picture without its colours.
precision mediump float;

uniform sampler2D picture;
uniform sampler2D second; // the mask

varying lowp vec4 tint;
varying highp vec2 place;
varying highp vec2 maskPlace;

void main()
{
    vec4 shown = tint * texture2D(picture, place) * texture2D(second, maskPlace).r;
    gl_FragColor = vec4(vec3(dot(shown.rgb, vec3(0.299, 0.587, 0.114))), shown.a);
}
