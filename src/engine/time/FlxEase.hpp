#pragma once

// The curves of tweens, from 0 to 1. A family is known by how it begins, its `In`; `Out` and `InOut` follow from that.
class FlxEase {
public:
    static double linear(double t) { return t; }
#define FAMILY(name)                                                                                                   \
    static double name##In(double t);                                                                                  \
    static double name##Out(double t) { return 1 - name##In(1 - t); }                                                  \
    static double name##InOut(double t) { return t < 0.5 ? name##In(2 * t) / 2 : 1 - name##In(2 - 2 * t) / 2; }
    FAMILY(quad)
    FAMILY(cube)
    FAMILY(quart)
    FAMILY(quint)
    FAMILY(sine)
    FAMILY(circ)
    FAMILY(expo)
    FAMILY(back)
    FAMILY(elastic)
    FAMILY(smoothStep)
    FAMILY(smootherStep)
    FAMILY(bounce)
#undef FAMILY
};
