using GameExpand;

namespace Vantry.Server;

/// <summary>Remembers which guides a player has completed.</summary>
internal sealed class Guides : Feature
{
    public Guides()
    {
        OnQuery<C_GET_BEGINNER_GUIDE_INFO, S_GET_BEGINNER_GUIDE_INFO>(
            static (player, _) =>
                new S_GET_BEGINNER_GUIDE_INFO
                {
                    ProcessList = { player.Get<GuideData>().Done.Select(static id => new BEGINNER_GUIDE_INFO { ParagraphId = id }) },
                }
        );
        // A repeated request is confirmed again, because the client repeats it until it gets an answer.
        OnCommand<C_SET_BEGINNER_GUIDE, S_SET_BEGINNER_GUIDE>(SaveProgress);
    }

    private static S_SET_BEGINNER_GUIDE SaveProgress(Player player, C_SET_BEGINNER_GUIDE request)
    {
        Refused.Unless(
            request.ParagraphId != 0 && Enum.IsDefined((GuideID)request.ParagraphId),
            Refusal.Mismatch,
            $"There is no guide {request.ParagraphId}."
        );
        var done = player.Get<GuideData>().Done;
        if (!done.Contains(request.ParagraphId))
        {
            done.Add(request.ParagraphId);
        }

        return new S_SET_BEGINNER_GUIDE { ParagraphId = request.ParagraphId };
    }
}
