using System.Globalization;
using Duzu.Backend.Players;

namespace Duzu.Backend.Api;

/// <summary>A form request, and the player behind it.</summary>
public sealed class ApiCall(HttpContext context, IFormCollection form)
{
    public HttpContext Context => context;
    public T Service<T>() where T : notnull => context.RequestServices.GetRequiredService<T>();
    public string this[string field] => form[field].ToString();
    public long Long(string field) => long.TryParse(this[field], NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : 0;
    public int Int(string field) => (int)Math.Clamp(Long(field), int.MinValue, int.MaxValue);

    /// <summary>Where this back end's game tables are, as the client has reached it.</summary>
    public string GameAddress => $"ws://{context.Request.Host}/game";

    /// <summary>The player that the id and token of the form belong to; anyone else is refused.</summary>
    public Player Player => player_ ??= Service<PlayerStore>().Authenticate(context.Request.RouteValues["pid"] as string ?? this["pid"], this["access_token"])
        ?? throw new ApiException(ReturnCode.Error, "No such user exists with pid");
    private Player? player_;
}
