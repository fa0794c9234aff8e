namespace Engine;

/// <summary>How loud a sound seems: the ear takes little from low tones, more from high ones, and adds up a fifth of a second.</summary>
internal static class Loudness
{
    public const double Standard = .16;
    private const int Window = SoundClip.OutputRate / 5, Step = Window / 4;

    public static double Of(float[][] sides, int length)
    {
        var sums = new double[length / Step + 1];
        foreach (var side in sides)
        {
            // The weights of the broadcasting standard, for 48000 samples a second.
            var (high, low) = (new Filter(1.53512, -2.69170, 1.19839, -1.69066, .73248), new Filter(1, -2, 1, -1.99005, .99007));
            for (var i = 0; i < length; i++)
            {
                var heard = low.Next(high.Next(side[i]));
                sums[i / Step] += heard * heard;
            }
        }
        var loudest = 1e-12;
        for (var i = 0; i < sums.Length; i++) loudest = Math.Max(loudest, sums.Skip(i).Take(Window / Step).Sum());
        return Math.Sqrt(loudest / Window / sides.Length);
    }

    private struct Filter(double b0, double b1, double b2, double a1, double a2)
    {
        private double one_, two_;

        public double Next(double x)
        {
            var y = b0 * x + one_;
            one_ = b1 * x - a1 * y + two_;
            two_ = b2 * x - a2 * y;
            return y;
        }
    }
}
