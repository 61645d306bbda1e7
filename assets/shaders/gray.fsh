// The look of what is locked or can't be used now.
precision mediump float;

uniform sampler2D picture;

varying lowp vec4 tint;
varying highp vec2 place;

void main()
{
    vec4 shown = tint * texture2D(picture, place);
    gl_FragColor = vec4(vec3(dot(shown.rgb, vec3(0.299, 0.587, 0.114))), shown.a);
}
