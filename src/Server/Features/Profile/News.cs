using GameExpand;

namespace Vantry.Server;

/// <summary>The news columns to which players have subscribed. A player who has read everything gets a present once.</summary>
internal sealed class News : Feature
{
    public News()
    {
        Tells<C_WECHAT_DATA, S_WECHAT_DATA>(static (player, _) =>
        {
            var data = player.Of<NewsData>();
            return new S_WECHAT_DATA { IsFirstOpenSubscribe = !data.IsTold, IsGetAllSubscribeReward = data.IsPaid };
        });
        Answers<C_UPDATE_FIRST_OPEN_SUBSCRIBE, S_UPDATE_FIRST_OPEN_SUBSCRIBE>(static (player, _) =>
        {
            player.Of<NewsData>().IsTold = true;
            return new S_UPDATE_FIRST_OPEN_SUBSCRIBE();
        });
        Answers<C_USER_WECHAT_SUBSCRIBE_AUTH, S_USER_WECHAT_SUBSCRIBE_AUTH>(static (player, request) =>
        {
            var columns = player.Of<NewsData>().Columns;
            columns.AddRange(NewsRules.Columns.Intersect(request.TemplateIds).Except(columns).ToArray());
            return new S_USER_WECHAT_SUBSCRIBE_AUTH { TemplateIds = { columns } };
        });
        Answers<C_GET_ALL_SUBSCRIBE_REWARD, S_GET_ALL_SUBSCRIBE_REWARD>(static (player, _) =>
        {
            var data = player.Of<NewsData>();
            Refused.Unless(!data.IsPaid && data.Columns.Count == NewsRules.Columns.Length, Refusal.NotNow, "The present is for whoever reads everything, once.");
            data.IsPaid = true;
            var reply = new S_GET_ALL_SUBSCRIBE_REWARD { Resource = new RESOURCE() };
            player.Give(World.Tables.DTGlobalConstant.Data.SubscribeReward, 1, reply.Resource);
            return reply;
        }, GameFunctionType.SubscribEvent);
    }
}
