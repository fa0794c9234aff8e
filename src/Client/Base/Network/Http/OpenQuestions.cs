using System.Reflection;
using System.Runtime.CompilerServices;

namespace Duzu;

/// <summary>The player's questions to the server that have no answer yet. When the player presses again, it's still the same question.</summary>
internal sealed class OpenQuestions
{
    /// <param name="Id">The question's id. What is asked under one id, the server does only once.</param>
    /// <param name="Pid">Who asks.</param>
    /// <param name="Wish">What the player wants: the same at each press.</param>
    /// <param name="Said">The fields of the form, as they were first sent.</param>
    /// <param name="Seen">What the player saw when the question was first sent.</param>
    public sealed record Question(string Id, string Pid, string Wish, JSONNode Said, JSONNode Seen)
    {
        public bool IsPutAgain { get; init; }
        /// <summary>
        /// When the question was last put, in epoch seconds. <see cref="Frame"/> is the frame of that moment, and <see cref="Shown"/> what the player saw
        /// in it.
        /// </summary>
        internal long PutAt { get; init; }
        internal long Frame { get; init; }
        internal string Shown { get; init; } = "";
        /// <summary>Whether a caller has already got what the answer gives. All callers who ask the same share this.</summary>
        internal StrongBox<bool> IsGiven { get; } = new();
    }

    /// <summary>
    /// Seconds for which a question stays open. Who asks for the same later than that wants it once more; the server remembers its answers for a day.
    /// </summary>
    private const long StaysOpen = 300;

    private readonly Dictionary<string, Question> open_ = [];

    /// <summary>The question that is still open for this wish, or a new one.</summary>
    /// <param name="pid">Who asks.</param>
    /// <param name="path">As in <see cref="Server.Call{T}"/>.</param>
    /// <param name="request">As in <see cref="Server.Call{T}"/>.</param>
    /// <param name="isReading">Whether it's a new question each time.</param>
    public Question Put(string pid, string path, object? request, bool isReading)
    {
        var (fields, now) = (JSONNode.Parse(Fields(request)), Utils.SecondsNow());
        var (sight, wanted) = Part(Part(fields, request, Is<OfMomentAttribute>).Others, request, IsOnlySeen);
        var (wish, shown) = ($"{pid} {path} {wanted}", $"{sight}");
        // A receipt may have told that it's done, and changed what the player sees. In a popup that was open by then, they still mean the same question.
        var isPutAgain = open_.TryGetValue(wish, out var before) && !isReading && Math.Abs(now - before.PutAt) < StaysOpen
            && (before.Shown == shown || PopupController.Instance.PlaceOpenedAt <= before.Frame);
        var (seen, said) = Part(fields, request, Is<SeenAttribute>);
        return open_[wish] = (isPutAgain ? before! : new($"{Guid.NewGuid():N}", pid, wish, said, seen)) with
        {
            IsPutAgain = isPutAgain,
            PutAt = now,
            Frame = Clock.Frame,
            Shown = shown,
        };
    }

    /// <summary>Closes an answered question. When the player has asked for the same again since, that new question stays open.</summary>
    public void Close(Question answered)
    {
        if (open_.GetValueOrDefault(answered.Wish)?.Id == answered.Id) open_.Remove(answered.Wish);
    }

    private static bool IsOnlySeen(FieldInfo field) => Is<SeenAttribute>(field) && !Is<WhichOneAttribute>(field);
    private static bool Is<T>(FieldInfo field) where T : Attribute => field.IsDefined(typeof(T), false);

    /// <summary>Separates the fields that are marked in the request's record from all others.</summary>
    private static (JSONNode Marked, JSONNode Others) Part(JSONNode fields, object? request, Predicate<FieldInfo> isMarked)
    {
        var (marked, others) = (JSONNode.Object(), fields.Copy());
        foreach (var field in request?.GetType().GetFields() ?? [])
            if (isMarked(field) && fields.Has(field.Name))
            {
                marked[field.Name] = fields[field.Name];
                others.Remove(field.Name);
            }
        return (marked, others);
    }

    /// <summary>A request as JSON text; it's a record or an anonymous object.</summary>
    private static string Fields(object? request) =>
        request == null ? "{}" : request.GetType().GetFields().Length > 0 ? Records.Write(request) : Records.WriteTyped(request);
}
