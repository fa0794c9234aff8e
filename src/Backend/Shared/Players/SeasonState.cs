using System.Reflection;

namespace Duzu.Backend.Players;

/// <summary>Marks a field of a <see cref="SeasonState"/> that stays when another season begins.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LastsAttribute : Attribute;

/// <summary>
/// A state that begins anew with every season, week or event. The last ones are kept, too: when a clock was wrong for one start, by years back or ahead, the
/// player finds the right season as they left it.
/// </summary>
public abstract class SeasonState : PlayerState
{
    private const int MostKept = 3;

    public sealed class Earlier
    {
        public int season;
        public JSONNode state = JSONNode.None;
    }

    /// <summary>The seasons that the player has left, the last one last.</summary>
    [Lasts] public List<Earlier> earlier = [];

    /// <summary>
    /// Leaves a season for another one, in which everything is as in a new state or, for a player who was there before, as they left it. What they could
    /// collect must be marked as paid by then.
    /// </summary>
    /// <param name="from">The season to leave; 0 for none.</param>
    /// <returns>False when the other season is new to the player: then the feature says which one it is.</returns>
    internal bool Turn(int from, int to)
    {
        var back = earlier.Find(one => one.season == to);
        earlier.RemoveAll(one => one.season == from || one.season == to);
        if (from != 0) earlier.Add(new() { season = from, state = Describe() });
        earlier = [.. earlier.TakeLast(MostKept)];
        var begun = Activator.CreateInstance(GetType());
        foreach (var field in GetType().GetFields(BindingFlags.Instance | BindingFlags.Public))
            if (!field.IsDefined(typeof(LastsAttribute))) field.SetValue(this, field.GetValue(begun));
        if (back != null) Records.Fill(this, back.state);
        return back != null;
    }

    /// <summary>Whether a field was true in one of the seasons that the player has left.</summary>
    internal bool Had(string field, IEnumerable<int> seasons) => earlier.Exists(one => one.state[field].Bool && seasons.Contains(one.season));

    private JSONNode Describe()
    {
        var state = Records.ToNode(this);
        foreach (var field in GetType().GetFields().Where(field => field.IsDefined(typeof(LastsAttribute)))) state.Remove(field.Name);
        return state;
    }
}
