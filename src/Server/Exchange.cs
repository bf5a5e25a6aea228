namespace Vantry.Server;

/// <summary>Which requests are answered, and by what. Every answer is a rule of the game: it changes the player, or refuses.</summary>
internal static class Exchange
{
    private static readonly Dictionary<int, Func<Player, byte[], IMessage>> s_All = [];

    static Exchange()
    {
        PlayerExchanges.Register();
        BoardExchanges.Register();
        MergeExchanges.Register();
        GivingExchanges.Register();
        ChargeExchanges.Register();
        ItemExchanges.Register();
        DebugExchanges.Register();
    }

    public static void On<TRequest, TReply>(Func<Player, TRequest, TReply> answer)
        where TRequest : IMessage<TRequest>, new() where TReply : IMessage<TReply> =>
        s_All.Add(MessageTypes.IdOf<TRequest>(), (player, body) =>
        {
            var request = new TRequest();
            request.MergeFrom(body);
            return answer(player, request);
        });

    public static IMessage Answer(Player player, int id, byte[] body) =>
        s_All.TryGetValue(id, out var answer) ? answer(player, body) : throw new Refused(Refused.NotNow, $"Nobody answers {id}.");
}
