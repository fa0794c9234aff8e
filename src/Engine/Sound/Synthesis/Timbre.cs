namespace Engine;

/// <summary>An overtone: its pitch, its strength, and how long it rings, all as multiples of the ground tone's.</summary>
internal readonly record struct Overtone(float Ratio, float Level, float Ring = 1);

/// <summary>What a note sounds like: struck and dying away, or held.</summary>
internal sealed record Timbre(float Ring, float Attack, Overtone[] Overtones)
{
    /// <summary>How much shorter high notes ring: 0 all alike, 1 half as long an octave up.</summary>
    public float Shorter { get; init; } = .6f;
    /// <summary>Strength of the knock with which the note begins, and its brightness in Hz.</summary>
    public float Knock { get; init; }
    public float KnockTone { get; init; } = 1800;
    public bool Held { get; init; }
    public float Vibrato { get; init; }

    public static readonly Dictionary<string, Timbre> All = new()
    {
        ["wood"] = new(.11f, .0008f, [new(1, 1), new(2.57f, .42f, .7f), new(4.3f, .16f, .5f)]) { Knock = .35f, KnockTone = 1500, Shorter = .3f },
        ["marimba"] = new(1.1f, .003f, [new(1, 1), new(3.93f, .16f, .3f), new(9.6f, .03f, .12f)]) { Knock = .1f, KnockTone = 900 },
        ["kalimba"] = new(1.5f, .002f, [new(1, 1), new(1.004f, .3f), new(2.01f, .1f, .6f), new(5.42f, .09f, .16f)]) { Knock = .07f, KnockTone = 2200 },
        ["bell"] = new(1.9f, .004f, [new(1, 1), new(2.005f, .28f, .7f), new(3.01f, .14f, .45f), new(4.18f, .06f, .3f)]),
        ["coin"] = new(.42f, .001f, [new(1, 1), new(1.51f, .5f, .8f), new(2.74f, .22f, .5f)]) { Knock = .1f, KnockTone = 3200, Shorter = .3f },
        ["pluck"] = new(1.2f, .003f,
            [new(1, 1), new(2.001f, .45f, .75f), new(3.003f, .24f, .55f), new(4.006f, .12f, .4f), new(5.01f, .07f, .3f), new(6.02f, .04f, .2f)])
                { Knock = .08f, KnockTone = 1400 },
        ["bass"] = new(1.1f, .008f, [new(1, 1), new(2, .32f, .6f), new(3, .08f, .4f)]) { Shorter = .3f },
        ["drum"] = new(.3f, .002f, [new(1, 1), new(1.59f, .25f, .5f)]) { Knock = .25f, KnockTone = 700, Shorter = 0 },
        ["flute"] = new(.4f, .06f, [new(1, 1), new(2, .16f), new(3, .07f), new(4, .02f)]) { Held = true, Vibrato = .004f },
        ["pad"] = new(2, .5f, [new(1, 1), new(1.003f, .4f), new(.9965f, .35f), new(2.002f, .22f), new(3, .07f)]) { Held = true },
    };

    /// <param name="from">The frequency at the start, in Hz, sliding to another at the end.</param>
    /// <param name="length">How many seconds a struck note rings, or a held one is held; 0 for the timbre's own length.</param>
    public float[] Play(double from, double to, double length, double attack)
    {
        if (length <= 0) length = Held ? Ring : Ring * Math.Pow(261.6 / from, Shorter);
        if (attack <= 0) attack = Math.Min(Attack, length / 3);
        var release = Held ? Math.Min(.25, length / 2) : .004;
        var sound = new float[(int)((length + (Held ? release : 0)) * SoundClip.OutputRate) + 1];
        foreach (var tone in Overtones)
            if (Math.Max(from, to) * tone.Ratio < 12000)
                AddTone(sound, tone, from * tone.Ratio, to * tone.Ratio, length * tone.Ring);
        if (Knock > 0) AddKnock(sound);
        Shape(sound, attack, release);
        return sound;
    }

    private void AddTone(float[] sound, Overtone tone, double from, double to, double ring)
    {
        const int rate = SoundClip.OutputRate;
        // A struck tone is a thousandth of its strength when its time is over.
        var fade = Held ? 1 : Math.Exp(-6.9 / (ring * rate));
        var samples = Held ? sound.Length : Math.Min(sound.Length, (int)(ring * rate));
        if (from == to && Vibrato == 0)
        {
            double turn = 2 * Math.PI * from / rate, a = 2 * fade * Math.Cos(turn), b = fade * fade;
            double last = -tone.Level * Math.Sin(turn) / fade, now = 0;
            for (var i = 0; i < samples; i++)
            {
                sound[i] += (float)now;
                (last, now) = (now, a * now - b * last);
            }
            return;
        }
        double phase = 0, level = tone.Level, slide = Math.Pow(to / from, 1.0 / sound.Length), pitch = from;
        for (var i = 0; i < samples; i++)
        {
            sound[i] += (float)(level * Math.Sin(phase));
            phase += 2 * Math.PI * pitch / rate * (1 + Vibrato * Math.Sin(i * (2 * Math.PI * 5 / rate)));
            pitch *= slide;
            level *= fade;
        }
    }

    private void AddKnock(float[] sound)
    {
        var noise = new Noise(1);
        var filter = new BandFilter();
        var samples = Math.Min(sound.Length, SoundClip.OutputRate / 50);
        for (var i = 0; i < samples; i++)
        {
            var left = 1 - (float)i / samples;
            sound[i] += Knock * 2 * left * left * left * filter.Next(noise.Next(), KnockTone, .8f);
        }
    }

    private static void Shape(float[] sound, double attack, double release)
    {
        int rise = Math.Min(sound.Length, (int)(attack * SoundClip.OutputRate)), fall = Math.Min(sound.Length, (int)(release * SoundClip.OutputRate));
        for (var i = 0; i < rise; i++) sound[i] *= Smooth((float)i / rise);
        for (var i = 0; i < fall; i++) sound[^(i + 1)] *= Smooth((float)i / fall);
    }

    internal static float Smooth(float x) => x * x * (3 - 2 * x);
}
