using Duzu.Backend.Tasks;

namespace Gallery;

/// <summary>What a task is called in the language that is chosen, as a server would say it.</summary>
internal static class SampleTask
{
    private static readonly TaskTexts texts_ = new(new());

    public static string Text(QuestDeed deed, int count, RuleType rule = RuleType.NONE, GameType table = GameType.NONE, long bet = 0) =>
        texts_.TextIn(LanguageManager.Instance.CurrentLanguage, deed, count, new(rule, table, bet));
}
