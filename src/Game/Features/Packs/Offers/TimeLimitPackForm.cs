/*
 * Fills the offer form with the packs of one activity that can still be bought. OnOpen settles
 * m_ActivityId first, because timeLimitPackInfo and Packs look up the activity by it each time
 * they are read. Events about ended offers and about the lock state of the function run Show
 * again, which closes the form when nothing is left.
 */
using Activity;

namespace Vantry.Game;

/// <summary>A pack that is offered for some days.</summary>
public sealed class TimeLimitPackForm : OfferForm
{
    private const float c_HeroSize = 236;

    private int m_ActivityId;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    // Each answer of the server replaces this object.
    private TIME_LIMIT_PACK_INFO? timeLimitPackInfo => TimeLimitPackMgr.Instance.GetTimeLimitPackInfo(m_ActivityId);

    private protected override IEnumerable<OfferPack> Packs =>
        timeLimitPackInfo is not { } info
            ? []
            : info
                .TlpPackList.Where(TimeLimitPackMgr.CanBuy)
                .Select(pack =>
                {
                    var product = Tables.DTProduct[pack.Id];
                    // This row is optional: without it there is no old price and no worth. The row
                    // in DTProduct must exist. The quota for a limit of 3 with 1 bought is given
                    // as 2 of 3, and a limit below 1 gives none.
                    var row = Tables.DTServerPack.GetOrDefault(pack.Id);
                    return new OfferPack(pack.Id, product.Count, info.TlpPackText, info.TimeLimitPackType, () => CreateHero(info))
                    {
                        Title = info.TlpPackTitle,
                        Gains = RewardInfoManager.ParseRewardString(pack.Content),
                        OldPrice = row?.OriginalPrice ?? 0,
                        Worth = row?.Subtitles ?? "",
                        End = info.EndAt,
                        Quota = product.BuyLimit < 1 ? "" : Texts.Get("Pack/Left", product.BuyLimit - pack.BuyCount, product.BuyLimit),
                    };
                });

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var packs = TimeLimitPackMgr.Instance;
        var param = userData as TimeLimitPackFormParam;
        // Without a parameter, the first open activity is taken. If there is none either, the id
        // is 0.
        m_ActivityId = param?.activityId ?? packs.TimeLimitPackInfos.Find(info => packs.PackIsOpen(info.ActivityId))?.ActivityId ?? 0;
        // The index counts in the whole list, including packs that can't be bought any more. If it
        // points to such a pack or past the end, Show falls back to the first one on offer.
        SelectedProduct = timeLimitPackInfo?.TlpPackList.ElementAtOrDefault(param?.index ?? 0)?.Id ?? 0;
        Show();
        if (timeLimitPackInfo != null)
        {
            packs.SaveTriggerPackShowStatus(timeLimitPackInfo);
        }

        Follow<TimeLimitPackTimeOutUpdateEventArgs>(Show);
        Follow<GameFunctionLockStateUpdateEventArgs>(Show, static e => e.FunctionType == GameFunctionType.TimeLimitPack);
    }

    private protected override void OnBtnPurchase(OfferPack pack)
    {
        if (!TimeUtility.JudgeTime(pack.End))
        {
            TipsForm.ShowMessage(Texts.Get("UITips/PackExpired"));
            Close();
        }
        else if (!Packs.Any(each => each.Product == pack.Product))
        {
            // Packs was read again for this check, so a pack that ran out while it was on the page
            // leads to this message and not to an order.
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.SoldOut);
        }
        else
        {
            PaymentManager.Instance.C_PACK_CREATE_ORDER(pack.Product);
        }
    }

    /// <summary>
    /// Styles 4, 5, 9 and 10 show a dressed figure or an elf, and these are the styles with the
    /// "Closet" book. The others use a picture, which can also serve as the toggle.
    /// </summary>
    private static UINode CreateHero(TIME_LIMIT_PACK_INFO info) =>
        info.TimeLimitPackType switch
        {
            4 or 9 => new FigureView(AvatarBody.Create(AvatarBody.PartsOf(info.TlpPackDressId)), 300, 330),
            5 or 10 => PackParts.Elf(info.TlpPackDressId, 320),
            _ => Ui.Picture("PackImg/MainImg/" + info.TlpPackImage, c_HeroSize),
        };
}
