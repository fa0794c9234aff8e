namespace Duzu;

public static partial class Utils
{
    /// <summary>Scrolls a label through compact numbers.</summary>
    /// <param name="label">The label. Its other tweens end.</param>
    /// <param name="from">The first number.</param>
    /// <param name="to">The last number.</param>
    /// <param name="duration">Seconds; -1 chooses: 0.1 for small numbers and changes, none for other changes below the first number, else 0.5.</param>
    /// <param name="compressToK">As in <see cref="GetLocaleNumber(long, bool, bool, bool, int, int, bool, string, bool)"/>.</param>
    /// <param name="maxDecimalPoints">As in <see cref="GetLocaleNumber(long, bool, bool, bool, int, int, bool, string, bool)"/>.</param>
    public static void ScrollingNumberAction(Label? label, long from, long to, float duration = -1, bool compressToK = false, int maxDecimalPoints = 2)
    {
        if (!label.Exists())
        {
            TW.StatsController.CountV2("debug", 0, "tween", "utils", "scrolling_number_action", "label", "null");
            return;
        }
        if (duration < 0) duration = to < 10 || Math.Abs(from - to) < 10 ? .1f : Math.Min(.5f, Math.Abs((to - from) / (from is 0 or 1 ? 1 : from)));
        Tweens.Kill(label.Object);
        void Show(long value) => label.Text = GetLocaleNumber(value, true, false, compressToK, 0, maxDecimalPoints);
        if (duration == 0) Show(to);
        else Tween.Number(from, to, duration, Show).Target(label.Object);
    }
}
