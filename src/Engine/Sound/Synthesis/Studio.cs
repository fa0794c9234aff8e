/*
 * Mixes strikes into a left and a right side and turns these into the samples of a clip. The
 * constructor renders each different strike once, makes both sides long enough for the last sound
 * and the effects' tail, and adds the strikes in. Echo, Room and Soften change the sides in place,
 * each working on what earlier calls left. Finish comes last and only once, since it folds or
 * trims those same sides before it sets the loudness.
 */
namespace Engine;

/// <summary>Records the strikes of a recipe in stereo, and finishes the recording.</summary>
internal sealed class Studio
{
    private const int Rate = SoundClip.OutputRate;
    private static readonly int[] combs_ = [1687, 1931, 2053, 2251], passes_ = [347, 613];
    private readonly float[][] sides_;
    private readonly int loop_;

    /// <param name="tail">Seconds that the effects need after the last note.</param>
    /// <param name="loop">Seconds after which it begins again, or 0.</param>
    public Studio(List<Strike> strikes, double tail, double loop)
    {
        loop_ = (int)Math.Round(loop * Rate);
        var played = new Dictionary<(string, double, double, double, double, double), float[]>();
        var sounds = strikes.ConvertAll(s =>
        {
            // Time, loudness and pan are left out because they are applied in mixing. Equal
            // strikes share one array, so nothing may change it later.
            var key = (s.Timbre, s.From, s.To, s.Length, s.Attack, s.Width);
            if (!played.TryGetValue(key, out var sound))
                played[key] = sound = s.Timbre == "noise" ? Hiss(s) : Timbre.All[s.Timbre].Play(s.From, s.To, s.Length, s.Attack);
            return sound;
        });
        // The start is cut to whole samples just as in the Add calls below; if the two differed, a
        // sound could run past the end.
        var length = strikes.Zip(sounds, (s, sound) => (int)(s.At * Rate) + sound.Length).DefaultIfEmpty().Max() + (int)(tail * Rate);
        sides_ = [new float[Math.Max(length, loop_)], new float[Math.Max(length, loop_)]];
        foreach (var (strike, sound) in strikes.Zip(sounds))
        {
            var level = Math.Pow(10, strike.Decibels / 20);
            // Pan -1 gives angle 0, all left; pan 0 gives each side .707, so the power is the same
            // wherever a sound sits.
            var angle = (Math.Clamp(strike.Pan, -1, 1) + 1) * Math.PI / 4;
            Add(sides_[0], sound, (int)(strike.At * Rate), (float)(level * Math.Cos(angle)));
            Add(sides_[1], sound, (int)(strike.At * Rate), (float)(level * Math.Sin(angle)));
        }
    }

    private static float[] Hiss(Strike strike)
    {
        var length = strike.Length > 0 ? strike.Length : .1;
        var sound = new float[(int)(length * Rate) + 1];
        var rise = Math.Clamp(strike.Attack > 0 ? strike.Attack : .004, .001, length) * Rate;
        var (noise, filter) = (new Noise(3), new BandFilter());
        var (pitch, slide) = ((float)strike.From, (float)Math.Pow(strike.To / strike.From, 1.0 / sound.Length));
        for (var i = 0; i < sound.Length; i++, pitch *= slide)
        {
            // After the rise this falls from 1 to 0; the limit of 1 prevents a division by zero
            // when the rise fills the sound.
            var left = (float)((sound.Length - i) / Math.Max(1, sound.Length - rise));
            sound[i] = 2 * filter.Next(noise.Next(), pitch, (float)strike.Width) * (i < rise ? Timbre.Smooth((float)(i / rise)) : left * left);
        }
        return sound;
    }

    private static void Add(float[] side, float[] sound, int at, float level)
    {
        for (var i = 0; i < sound.Length; i++) side[at + i] += level * sound[i];
    }

    public void Echo(double seconds, double level)
    {
        // It comes back from the other side each time.
        var delay = (int)(seconds * Rate);
        var (left, right) = (sides_[0], sides_[1]);
        // Going forward, each sample meets echoes already added, so they repeat: at level .5 a
        // sound on the left returns at .5 on the right, then at .25 on the left.
        for (var i = delay; i < left.Length; i++)
        {
            left[i] += (float)level * right[i - delay];
            right[i] += (float)level * left[i - delay];
        }
    }

    /// <summary>A small room with wooden walls.</summary>
    public void Room(float amount)
    {
        // Each ear hears it a little differently.
        var (left, right) = (new Walls(0), new Walls(1));
        for (var i = 0; i < sides_[0].Length; i++)
        {
            var dry = (sides_[0][i] + sides_[1][i]) * .25f;
            sides_[0][i] += amount * left.Next(dry);
            sides_[1][i] += amount * right.Next(dry);
        }
    }

    /// <summary>The echo of a room on one side, sample by sample: a minute of music needs no copy of itself.</summary>
    private sealed class Walls(int side)
    {
        private readonly Delay[] combs_ = [.. Studio.combs_.Select(length => new Delay(length + side * 29))];
        private readonly Delay[] passes_ = [.. Studio.passes_.Select(length => new Delay(length + side * 13))];

        public float Next(float dry)
        {
            var wet = 0f;
            foreach (var comb in combs_) wet += comb.Comb(dry);
            foreach (var pass in passes_) wet = pass.Pass(wet);
            return wet;
        }
    }

    private sealed class Delay(int length)
    {
        private readonly float[] line_ = new float[length];
        private float damped_;
        private int at_;

        public float Comb(float sound)
        {
            // This is the oldest sample, one line length back, and must be read before Keep
            // overwrites it.
            var back = line_[at_];
            damped_ += .55f * (back - damped_);
            // Each round keeps .76 of the damped sound, so high tones die first and 25 rounds
            // leave about a thousandth.
            Keep(sound + .76f * damped_);
            return back;
        }

        public float Pass(float sound)
        {
            var back = line_[at_];
            // Feeding back and taking off the same .5 leaves all pitches equally strong and only
            // spreads them in time.
            var kept = sound + .5f * back;
            Keep(kept);
            return back - .5f * kept;
        }

        private void Keep(float sound)
        {
            line_[at_] = sound;
            if (++at_ == line_.Length) at_ = 0;
        }
    }

    /// <summary>Takes away gently what is higher than that pitch.</summary>
    public void Soften(float pitch)
    {
        var part = 1 - MathF.Exp(-2 * MathF.PI * pitch / Rate);
        foreach (var side in sides_)
        {
            var (one, two) = (0f, 0f);
            // Two equal low-pass filters in a row, two following one, cut more steeply than a
            // single one.
            for (var i = 0; i < side.Length; i++) side[i] = two += part * ((one += part * (side[i] - one)) - two);
        }
    }

    /// <summary>Returns the finished samples, left and right in turn, as loud as all other sounds with that volume.</summary>
    public float[] Finish(double decibels)
    {
        var length = loop_ > 0 ? loop_ : Trim();
        // What rings on past the loop is added to its start, so the tail isn't cut off at the
        // seam.
        if (loop_ > 0)
            foreach (var side in sides_)
                for (var i = loop_; i < side.Length; i++) side[i % loop_] += side[i];
        var peak = sides_.Max(side => new ArraySegment<float>(side, 0, length).Max(MathF.Abs));
        var gain = Loudness.Standard / Loudness.Of(sides_, length) * Math.Pow(10, decibels / 20);
        // No sample may pass .9, so a sound with sharp peaks can end up softer than asked. For
        // silence this limit is infinite and the gain stays finite.
        gain = Math.Min(gain, .9 / peak);
        var clip = new float[length * 2];
        for (var i = 0; i < clip.Length; i++) clip[i] = (float)gain * sides_[i % 2][i / 2];
        return clip;
    }

    /// <summary>Cuts the sound where the last of it has died away, and returns its length in samples.</summary>
    private int Trim()
    {
        var least = sides_.Max(side => side.Max(MathF.Abs)) / 1500;
        var end = sides_.Max(side => Array.FindLastIndex(side, x => MathF.Abs(x) > least)) + 1;
        // The last hundredth of a second fades to exactly 0, which avoids a click. In silence end
        // is 0, nothing fades, and one sample is kept.
        var fade = Math.Min(end, Rate / 100);
        foreach (var side in sides_)
            for (var i = 0; i < fade; i++) side[end - 1 - i] *= (float)i / fade;
        return Math.Max(end, 1);
    }
}
