using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Tutorial;

/// <param name="Pawn">The pawn that can use the roll.</param>
/// <param name="From">Where the pawn stands by then, in steps on its way.</param>
/// <param name="Roll">What the die shows.</param>
/// <param name="Rolled">What the client explains after the roll.</param>
/// <param name="Moved">What the client explains after the move.</param>
public sealed record Lesson(int Pawn, [property: BelowZero] int From, int Roll, string[] Rolled, string[] Moved);

/// <summary>A roll after the lessons: the first one that any pawn can use, and what the client explains after it.</summary>
public sealed record FreeRoll(int Roll, string[] Rolled);

/// <summary>The first game: Content/tutorial.json.</summary>
public sealed record TutorialCourse([property: BelowZero] int[] Pawns, [property: BelowZero] int[] ComputerPawns, string[] Start, Lesson[] Lessons,
    FreeRoll End, Reward Prize) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Pawns.Length != PawnPositions.Pawns || ComputerPawns.Length != PawnPositions.Pawns)
            throw new JsonException($"A player has {PawnPositions.Pawns} pawns");
        if (Lessons.Any(lesson => lesson.Roll is < 1 or > 6 || lesson.Pawn is < 0 or >= PawnPositions.Pawns))
            throw new JsonException("A lesson is a roll for one of the pawns");
        if (End is not { Roll: >= 1 and <= 6 }) throw new JsonException("After the lessons comes one more roll");
    }
}

public sealed class TutorialState : PlayerState
{
    public bool isPaid;
}

[Service]
public sealed class Tutorials(PlayerStates states, Grants grants, Items items, Database database, ContentFiles content) : ITutorial
{
    private readonly Content<TutorialCourse> course_ = content.Open<TutorialCourse>("tutorial");

    public TutorialCourse Course => course_.Always;
    public ITableGuide Begin() => new TutorialGuide(this);

    /// <summary>Pays the prize, once for each player, however often they learn. They play on with the new die at once.</summary>
    public void Pay(string pid) => database.Change(() =>
    {
        var state = states.Read<TutorialState>(pid);
        if (state.isPaid) return;
        state.isPaid = true;
        states.Save(state);
        grants.Give(pid, "first game", Course.Prize);
        if (Die is { } die) items.Equip(pid, die);
    });

    /// <summary>The die in the prize, which the client shows as the aim all the time; null when there is none.</summary>
    public Item? Die => Course.Prize.ToNode()["assets"]["reward"]["dice"]["id"][0].Text is { Length: > 0 } id ? Catalogue.Shipped.Find("dice", id) : null;
}
