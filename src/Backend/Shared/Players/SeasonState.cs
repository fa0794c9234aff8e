using System.Reflection;

namespace Duzu.Backend.Players;

/// <summary>On a field of a <see cref="SeasonState"/>: it stays when another season begins.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LastsAttribute : Attribute;

/// <summary>
/// What begins anew with every season, week or event. How the player has left the last ones is kept: a clock that was wrong for one start,
/// by years back or ahead, costs nothing of what belongs to the right one.
/// </summary>
public abstract class SeasonState : PlayerState
{
    private const int MostKept = 3;

    public sealed class Earlier
    {
        public int season;
        public JSONNode state = JSONNode.None;
    }

    /// <summary>The last one last.</summary>
    [Lasts] public List<Earlier> earlier = [];

    /// <summary>
    /// Puts the season away that the player is in, and everything is as in a new state. What they could collect must be marked as paid by then.
    /// </summary>
    /// <param name="from">0 for none.</param>
    /// <returns>False when the other one is new to the player: then its feature says which one it is. They are back where they were otherwise.</returns>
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

    /// <summary>Whether that field was true in one of them.</summary>
    internal bool Had(string field, IEnumerable<int> seasons) => earlier.Exists(one => one.state[field].Bool && seasons.Contains(one.season));

    private JSONNode Describe()
    {
        var state = Records.ToNode(this);
        foreach (var field in GetType().GetFields().Where(field => field.IsDefined(typeof(LastsAttribute)))) state.Remove(field.Name);
        return state;
    }
}
