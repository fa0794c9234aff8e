namespace Duzu;

public static partial class Utils
{
    /// <summary>Counts a label from one number to another, with a tick at every fifth.</summary>
    public static void NumberTickerAction(Label label, long from, long to, Action? completeAction = null) =>
        Tick(label, from, to, value => label.Text = $"{value}", completeAction);

    /// <summary>The same for a number within a text.</summary>
    public static void NumberTickerAction(Label label, string token, string numArgKey, long from, long to, Action? completeAction = null) =>
        Tick(label, from, to, value => label.UpdateTokenAndRefresh(token, new Dictionary<string, string> { [numArgKey] = $"{value}" }), completeAction);

    private static void Tick(Label label, long from, long to, Action<long> show, Action? completeAction)
    {
        var last = from;
        Voice? tick = null;
        Tween.Number(from, to, Math.Clamp((to - from) / 30f, .3f, 2), (long value) =>
        {
            show(value);
            if (value % 5 == 0 && value != last)
            {
                tick?.Stop();
                tick = SoundManager.Instance.PlaySoundSync(SOUNDS.SINGLE_NUMBER_TICK, SOUNDPOOL.COMMON);
            }
            last = value;
        }).Ease(Ease.OutQuad).Target(label).OnComplete(() => completeAction?.Invoke());
    }

    /// <summary>Scrolls a label through compact numbers.</summary>
    /// <param name="label">Whose other motions end.</param>
    /// <param name="from">The first number.</param>
    /// <param name="to">The last number.</param>
    /// <param name="duration">-1 fits it to the change: a small one shows at once.</param>
    /// <param name="compressToK">As in <see cref="GetLocaleNumber(long, bool, bool, bool, int, int, bool, string, bool)"/>.</param>
    /// <param name="maxDecimalPoints">The same.</param>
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
