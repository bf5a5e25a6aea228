/*
 * Spends a tap on the client at once and lets the server decide what comes of it.
 * TryClickGeneration checks the thing, takes the tap off its counters, marks it busy and sends the
 * request with hints kept under an operation code. OnITEM_CLICK_GENERATE takes those hints back by
 * the code, frees the thing, lets gains fly to their purse and hands the rest to
 * AnalysisServerMgr. When no answer comes, the callback of the request gives the tap back instead.
 */
using CommonMap;
using MergeItem;

namespace Vantry.Game;

public partial class ItemMgr
{
    /// <summary>
    /// A thing whose KeyChain has this value is asked about before its tap is spent, when no dead
    /// tile has healing points left.
    /// </summary>
    private const int c_DewChain = 2004;
    /// <summary>
    /// The setting that holds when the player last chose not to be asked; AskForDew writes it,
    /// TryClickGeneration compares its day with today's.
    /// </summary>
    private const string c_DewAsked = "DailyDeadTileCheckTime";

    /// <summary>A tap on something that gives: it spends one of its taps, and the server says what comes.</summary>
    /// <param name="isSure">The player knows that it will be of no use.</param>
    public void TryClickGeneration(ItemCtrl item, bool isDoubleClick, bool isSure = false)
    {
        var (info, row) = (item.Info, item.Info.ItemDef);
        // A TapMaxCount of 0 or less means no limit over the thing's life, so RemainingClickNum
        // counts only above that, while ClickableNum is needed in both cases. HasRoomFor stands
        // last because it can show a prompt: a tap that fails for another reason stays silent.
        if (!row.ClickableGeneration || row.TapDouble && !isDoubleClick || info.Dead || item.IsMerging || item.IsBusy
            || row.TapMaxCount > 0 && info.RemainingClickNum < 1 || info.ClickableNum < 1 || !HasRoomFor(item, row.TapCreate))
        {
            return;
        }
        if (!isSure && row.KeyChain == c_DewChain && !TileMgr.Instance.DeadTiles.Any(static tile => tile.CurrHealingPoint > 0)
            && TimeUtility.IntervalDay(SettingManager.GetTime(c_DewAsked), TimeUtility.GetClientEpochTimestamp()) > 0)
        {
            // Nothing is spent yet. The confirmed tap runs through all the checks above again, as
            // the thing may have changed while the dialog was open; only the question is skipped.
            AskForDew(() => TryClickGeneration(item, isDoubleClick, true));
            return;
        }
        // Until the answer or the callback clears it, this turns further taps away and keeps Tick
        // from ending or recharging the thing.
        item.IsBusy = true;
        info.ClickableNum--;
        // With TapMaxCount 10, ClickableNum 3 and RemainingClickNum 7, a tap leaves 2 and 6; with
        // TapMaxCount 0 only ClickableNum drops. The callback below adds back by the same
        // condition, so the two must change together.
        info.RemainingClickNum -= row.TapMaxCount > 0 ? 1 : 0;
        item.Entity!.PlayClickAnim();
        item.Entity.Refresh();
        GameEntry.Sound.PlayUISound(row.DoubleTapAudio);
        Effects.Play(row.TapParticles == "" ? "DoubleTapEff" : row.TapParticles, MapMgr.Instance.Root, item.MetaTile!.Center);
        GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_CLICK_GENERATE, new C_ITEM_CLICK_GENERATE
        {
            Token = UserDataManager.Instance.GetToken(), X = info.CoordX, Y = info.CoordY,
            OperationCode = GameEntry.Operation.Keep(new OperationResourceParams
            {
                ItemStartPos = item.MetaTile.Center, UnoccupiedItemSearchAnchor = item.MetaTile, Source = item
            })
        }, ProtoCheckType.CallBackType, () =>
        {
            // Nobody answered: the tap is still there.
            item.IsBusy = false;
            info.ClickableNum++;
            info.RemainingClickNum += row.TapMaxCount > 0 ? 1 : 0;
            item.Entity?.Refresh();
        });
    }

    // No land needs it: it would be wasted.
    private static void AskForDew(Action onSure)
    {
        // Shared by the two callbacks: the toggle only notes the choice, and it is stored on
        // confirming. Ticking it and then closing the dialog changes nothing.
        bool isLastTime = false;
        GameEntry.UI.OpenDialog(new DialogParams
        {
            Title = Texts.Get("Common/Tips"), Message = Texts.Get("UI/NoNeedHeal/Desc"), OnClickToggle = isOn => isLastTime = isOn,
            OnClickConfirm = _ =>
            {
                if (isLastTime)
                {
                    SettingManager.SetTime(c_DewAsked);
                }
                onSure();
            }
        });
    }

    /// <summary>
    /// An item is refused only when it has neither free land nor a bubble to wait in, a currency
    /// when its ceiling is reached. An item id without a row, and other kinds of id, count as
    /// having room. A refusal also shows the player why.
    /// </summary>
    private static bool HasRoomFor(ItemCtrl item, int product)
    {
        var tables = GameEntry.ConfigTable.Tables;
        switch (tables.GetConfigIdType(product))
        {
            case ConfigIdType.ItemId when tables.DTItemDef.GetOrDefault(product) is { } row
                && TileMgr.Instance.GetNearbyEmptyMetaTile(item.MetaTile, -1, row.W, row.H) == null && BubbleMgr.Instance.BubbleNumIsReachedLimit:
                GameEntry.SystemPrompt.ShowSystemPrompt(911003);
                return false;
            case ConfigIdType.CurrencyId when UserDataManager.Instance.CurrencyOrPropsCeiling(product):
                GameEntry.SystemPrompt.ShowSystemPrompt(230003, false, "", tables.GetItemName(product));
                return false;
            default:
                return true;
        }
    }

    private static void OnITEM_CLICK_GENERATE(S_ITEM_CLICK_GENERATE reply)
    {
        var hints = GameEntry.Operation.Take<OperationResourceParams>(reply.OperationCode);
        // The thing comes from the hints and not from the reply, so without hints it isn't freed
        // here and nothing flies.
        if (hints?.Source is { } source)
        {
            source.IsBusy = false;
        }
        if (reply.Resource is { } resource && hints?.ItemStartPos is { } start)
        {
            Fly(resource, start.ToVector2());
        }
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, hints);
    }

    // What goes into a purse is seen on its way there.
    private static void Fly(RESOURCE resource, Vector2 start)
    {
        List<CommonRewardInfo> gains = [.. RewardInfoManager.GetCurrencies(resource.ChangeCurrency)];
        gains.AddRange(resource.ChangeProps.Where(static prop => prop.Quantity > 0).Select(static prop => new CommonRewardInfo(prop.PropId, prop.Quantity)));
        CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(Camera.Main.WorldToUI(start), gains);
        // One label at most: the first gain in the list that is gold, diamonds or wood. Currencies
        // were put in before props, so they are found first.
        if (gains.Find(static gain => (CurrencyType)gain.configId is CurrencyType.Gold or CurrencyType.Diamond or CurrencyType.Wood) is { } money)
        {
            MapMgr.Instance.Root.Add(new MapLabel($"+{money.Count}", UIExtension.GetUIEntityAssetName(money.configId))
            {
                LocalPosition = new Vector3(start.X, start.Y + 3, -0.01f)
            }).RiseAndFade();
        }
    }
}
