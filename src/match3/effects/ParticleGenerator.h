// Leaves a trail behind something that flies. It is not seen itself: it marks the place where it puts
// particles into its parent, behind everything else there.
#pragma once

#include "platform/basics/Random.h"
#include "platform/display/Container.h"
#include "platform/motion/Clock.h"

class BoardArt;
class Texture;

// A kind of particle. Each one goes from its start scale to its final scale while it fades.
struct Particle {
    std::shared_ptr<Texture> texture;
    double callDelay;   // seconds between two of them
    double animateTime; // seconds that each lives
    float startScale = 1, finalScale = 1;
    float randomNumber = 0; // it starts so far off on one axis, and drifts as far on the other
    bool centeredImage = false;
    float partImageAlpha = 1;
    std::function<void()> onEnd = nullptr;
};

class ParticleGenerator : public Container {
public:
    explicit ParticleGenerator(Clock& clock, uint64_t seed = 1) : _clock(clock), _random(seed) {}

    // Follows a gem of that colour, which flies for so many seconds after the delay.
    static void trailBehindGem(const std::shared_ptr<DisplayObject>& gem, int color, double delay,
                               double seconds, const BoardArt& art, Clock& clock);

    void pushParticleInQueue(Particle particle) { _queue.push_back(std::move(particle)); }
    // The first particle of each kind comes one interval later. The clock holds the generator until `stop`.
    void startGeneration();
    bool generationStarted() const { return _generationStarted; }
    // Particles that are there live on to their end.
    void stop();

private:
    void createParticle(const Particle& particle);

    Clock& _clock;
    Random _random;
    std::vector<Particle> _queue;
    std::vector<CallId> _calls;
    bool _generationStarted = false;
};
