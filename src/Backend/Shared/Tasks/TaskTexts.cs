namespace Duzu.Backend.Tasks;

/// <summary>Names tasks: their texts go out with them, so that new tasks need no new version of the game.</summary>
[Service]
public sealed class TaskTexts(ServerTexts texts)
{
    /// <summary>A task's texts in English and, where that is another one, in the player's language.</summary>
    /// <param name="player">The player who reads it.</param>
    /// <param name="deed">What is to be done.</param>
    /// <param name="count">How many times.</param>
    /// <param name="where">The only games that count; what it leaves open doesn't matter.</param>
    public string[] TextsFor(Player player, QuestDeed deed, int count, PlayedAt where = default)
    {
        var own = (Languages)player.Locale;
        return [.. new[] { Languages.ENGLISH, own }.Distinct().Where(language => language != Languages.NONE)
            .Select(language => TextIn(language, deed, count, where))];
    }

    public string TextIn(Languages language, QuestDeed deed, int count, PlayedAt where)
    {
        string? Find(string token) => texts.Find(token, language);
        var token = $"TASK_{deed}".ToUpperInvariant();
        var task = (count == 1 ? Find(token + "_ONE") : null) ?? Find(token) ?? throw new KeyNotFoundException($"There is no text for {deed}");
        IEnumerable<string> All()
        {
            yield return ArabicCount.Choose(task.Replace("%quantity%", count.ToString("N0", LanguageTable.Numbers(language))));
            if (where.Rule != RuleType.NONE) yield return Find($"{where.Rule}") ?? $"{where.Rule}";
            if (where.Type != GameType.NONE) yield return Find($"{where.Type}") ?? "";
            if (where.Bet > 0) yield return "{coinIcon}" + where.Bet.ToString("N0", LanguageTable.Numbers(language)) + "+";
        }
        return string.Join(" · ", All());
    }
}
