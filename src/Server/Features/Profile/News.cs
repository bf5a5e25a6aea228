using GameExpand;

namespace Vantry.Server;

/// <summary>The notice board, and the news columns to which players have subscribed. Players who have subscribed to all get a present once.</summary>
internal sealed class News : Feature
{
    private const string c_LetterPrefix = "Letter/";

    public News()
    {
        OnQuery<C_WECHAT_DATA, S_WECHAT_DATA>(
            static (player, _) =>
            {
                var data = player.Get<NewsData>();
                return new S_WECHAT_DATA { IsFirstOpenSubscribe = !data.IsTold, IsGetAllSubscribeReward = data.IsPaid };
            }
        );
        OnCommand<C_UPDATE_FIRST_OPEN_SUBSCRIBE, S_UPDATE_FIRST_OPEN_SUBSCRIBE>(
            static (player, _) =>
            {
                player.Get<NewsData>().IsTold = true;
                return new S_UPDATE_FIRST_OPEN_SUBSCRIBE();
            }
        );
        OnCommand<C_USER_WECHAT_SUBSCRIBE_AUTH, S_USER_WECHAT_SUBSCRIBE_AUTH>(
            static (player, request) =>
            {
                var columns = player.Get<NewsData>().Columns;
                columns.AddRange(NewsRules.Columns.Intersect(request.TemplateIds).Except(columns).ToArray());
                return new S_USER_WECHAT_SUBSCRIBE_AUTH { TemplateIds = { columns } };
            }
        );
        OnCommand<C_GET_ALL_SUBSCRIBE_REWARD, S_GET_ALL_SUBSCRIBE_REWARD>(ClaimSubscriptionReward, GameFunctionType.SubscribEvent);
    }

    private static S_GET_ALL_SUBSCRIBE_REWARD ClaimSubscriptionReward(Player player, C_GET_ALL_SUBSCRIBE_REWARD _)
    {
        var data = player.Get<NewsData>();
        Refused.Unless(
            !data.IsPaid && data.Columns.Count == NewsRules.Columns.Length,
            Refusal.NotNow,
            "The present is for players who have subscribed to all columns, and is given once."
        );
        data.IsPaid = true;
        var reply = new S_GET_ALL_SUBSCRIBE_REWARD { Resource = new RESOURCE() };
        player.Give(World.Tables.DTGlobalConstant.Data.SubscribeReward, 1, reply.Resource);
        return reply;
    }

    /// <summary>The letters on the notice board.</summary>
    /// <param name="player">Who reads them; null for somebody who isn't known yet and sees the letters for new players.</param>
    public static object[] LettersTo(Player? player, string language)
    {
        const int firstColumn = 100;
        const int whenAsked = 0;
        const int onceADay = 2;
        const int openingDay = 4;
        var texts = World.AllTextsIn(language);
        object Letter(int id, string title, string content, int frequencyType) =>
            new
            {
                id,
                title = texts[c_LetterPrefix + title],
                content = texts[c_LetterPrefix + content],
                frequencyType,
            };
        // The first letter is shown only on the first day. On the fourth day the client opens the letters by itself.
        bool isFirstDay = player == null || World.DayOf(player.Data.RegisteredAt) >= World.Today;
        var letters = Enumerable
            .Range(1, 9)
            .Skip(isFirstDay ? 0 : 1)
            .Where(i => texts.ContainsKey($"{c_LetterPrefix}{i}/Title"))
            .Select(i => Letter(i, $"{i}/Title", $"{i}/Content", player?.Data.LoginDays == openingDay ? onceADay : whenAsked));
        // Each column has a new issue every day.
        return
        [
            .. letters,
            .. (player?.Get<NewsData>().Columns ?? []).Select(
                (column, i) =>
                {
                    int issues = Enumerable.Range(1, 99).TakeWhile(issue => texts.ContainsKey($"{c_LetterPrefix}{column}/{issue}")).Count();
                    return Letter(firstColumn + i, $"{column}/Title", $"{column}/{World.Today % issues + 1}", whenAsked);
                }
            ),
        ];
    }
}
