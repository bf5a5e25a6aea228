namespace Vantry.Game;

/// <summary>
/// Power that flies to something that needs it. A part of it stays there, and the rest flies on in further balls.
/// </summary>
internal sealed record PowerBall<T>(T Target, int TotalPower, int Power, Vector2 StartPos, Vector2 EndPos)
{
    public List<PowerBall<T>> Next { get; private set; } = [];

    public IEnumerable<PowerBall<T>> All => Next.SelectMany(static ball => ball.All).Prepend(this);

    /// <summary>
    /// All balls that result from these: first the ones that start now, then those that start where they land, and so on.
    /// </summary>
    public static IEnumerable<PowerBall<T>> InStartOrder(List<PowerBall<T>> balls)
    {
        for (var level = balls; level.Count > 0; level = [.. level.SelectMany(static ball => ball.Next)])
        {
            foreach (var ball in level)
            {
                yield return ball;
            }
        }
    }

    /// <summary>
    /// Shares power out, to the nearest targets first. Each ball splits where it lands, until all power is used or nothing needs it.
    /// </summary>
    /// <param name="needy">Everything that needs power. Targets that have enough are removed.</param>
    /// <param name="from">Where the power starts.</param>
    /// <param name="power">The amount of power.</param>
    /// <param name="needs">How targets take this kind of power.</param>
    public static List<PowerBall<T>> Split(List<T> needy, Vector2 from, int power, PowerNeeds<T> needs)
    {
        List<PowerBall<T>> balls = [];
        needy.Sort((a, b) => Distance(a).CompareTo(Distance(b)));
        int count = Math.Min(needy.Count, 3);
        for (int i = 0; i < count && needy.Count > 0; i++)
        {
            int share = power / count + (i < power % count ? 1 : 0);
            if (share < 1)
            {
                break;
            }

            T[] nearest = [.. needy.Take(3)];
            float reach = Distance(nearest[^1]) + 1;

            // Targets that are near or need little are more likely.
            var target = RandomUtility.RandomElementWeighted<T>([
                .. nearest.Select(each => KeyValuePair.Create(each, (reach - Distance(each)) / needs.NeedOf(each))),
            ])!;
            int paid = Math.Min(share, needs.NeedOf(target));
            needs.ReservePower(target, paid);
            if (needs.NeedOf(target) < 1)
            {
                needy.Remove(target);
            }

            balls.Add(new PowerBall<T>(target, share, paid, from, needs.EndOf(target)));
        }

        foreach (var ball in balls.Where(static ball => ball.TotalPower > ball.Power))
        {
            ball.Next = Split(needy, ball.EndPos, ball.TotalPower - ball.Power, needs);
        }

        return balls;

        float Distance(T target) => Vector2.Distance(needs.PlaceOf(target), from);
    }
}

/// <summary>How targets take a kind of power.</summary>
internal abstract class PowerNeeds<T>
{
    public abstract Vector2 PlaceOf(T target);

    /// <summary>How much a target needs beyond the power that is already on its way.</summary>
    public abstract int NeedOf(T target);
    public abstract void ReservePower(T target, int power);

    /// <summary>Where a ball lands.</summary>
    public virtual Vector2 EndOf(T target) => PlaceOf(target);
}
